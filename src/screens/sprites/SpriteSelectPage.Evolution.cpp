/*
 * Takes the selected durable sprite through its evolution. OnEvolveClicked opens the panel,
 * OnEvolveIngredientClicked picks a place in the recipe, and ChooseIngredient stores a grid index
 * for it. The filter decides which cells are shown, while the list of ingredients holds a grid
 * index or NoIndex for each place. Paying with sprites and paying with rings both end in
 * EvolvePaymentConfirmed, which upgrades the sprite, consumes the ingredients and closes the panel
 * before it rebuilds the grid.
 */
#include "screens/sprites/SpriteSelectPage.h"

#include "analytics/Telemetry.h"
#include "content/sprites/DurableSpriteInstance.h"
#include "core/objects/ScrollRectExtensions.h"
#include "platform/drawing/pictures/Picture.h"
#include "profile/PlayerStateWriter.h"
#include "profile/SpriteInventory.h"
#include "screens/sprites/SpriteEvolveRequirements.h"
#include "screens/sprites/SpriteSlotController.h"
#include "ui/dialogs/SpriteEvolveDialog.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/DialogSystem.h"

namespace Zephrun {

// --- Choosing the ingredients ---

void SpriteSelectPage::OnEvolveClicked() {
    m_evolveFilter.emplace(SpriteDefines::SpriteType::None, NoIndex); // hides every cell
    m_evolveIngredient = NoIndex;
    RefreshEvolveRecipes(true);
    FilterInventory();
    m_evolveKorrinRingCost.Set(std::string("0"));
    m_evolvePanelActive = true;
    if (SpriteSlotController* slot = m_slotControllers.at(m_selectedSlot).Get())
        slot->TriggerEvent(SpriteSlotController::Event::OnEvolveStarted);
}

void SpriteSelectPage::OnEvolveIngredientClicked(int32_t ingredientIndex) {
    const DurableSpriteInstance* sprite = DurableSpriteAt(m_selectedGridIndex);
    const DurableSprite::Recipe* recipe = sprite ? sprite->GetEvolveRecipe() : nullptr;
    // Places beyond the end of the recipe do not react.
    if (!recipe || ingredientIndex >= std::ssize(*recipe)) return;
    // A negative index stands for no place and leaves the evolution.
    if (ingredientIndex < 0) {
        EndEvolution();
        return AutoSelectSprite(SelectedDurableSprite()); // the filter has scrolled the grid
    }
    m_evolveIngredient = ingredientIndex;
    m_evolveFilter = (*recipe)[ingredientIndex];
    // Stays off while ingredients are being chosen; EndEvolution turns it on again.
    ToggleDuplicateBehaviourSprites(false);
    FilterInventory();
}

void SpriteSelectPage::EndEvolution() {
    m_evolvePanelActive = false;
    m_evolveIngredient = NoIndex;
    // Must be cleared before FilterInventory runs below, which shows all cells again only if there
    // is no filter.
    m_evolveFilter.reset();
    m_evolveIngredients.reset();
    if (SpriteSlotController* slot = m_slotControllers.at(m_selectedSlot).Get())
        slot->TriggerEvent(SpriteSlotController::Event::OnEvolveEnded);
    ToggleDuplicateBehaviourSprites(true);
    FilterInventory();
}

void SpriteSelectPage::ChooseIngredient(int32_t gridIndex) {
    const bool hasPlace = m_evolveIngredients && m_evolveIngredient >= 0 &&
                          m_evolveIngredient < std::ssize(*m_evolveIngredients);
    // The filter is checked again here, so a sprite that already fills a place cannot fill a
    // second one.
    if (!hasPlace || !MatchesEvolveFilter(gridIndex)) return;
    (*m_evolveIngredients)[m_evolveIngredient] = gridIndex;
    // Runs after the choice is stored, so that the chosen cell disappears from the grid. A sprite
    // that was replaced in this place can be shown again.
    FilterInventory();
    // Passing true would empty every place, including the one just filled.
    RefreshEvolveRecipes(false);
}

void SpriteSelectPage::FilterInventory() {
    // Starts as true only if a place is picked, and the first cell shown clears it. While no place
    // is picked, the hidden cells do not count as a lack of ingredients.
    m_isFilterEmpty = m_evolveIngredient != NoIndex;
    for (int32_t index = 0; index < GridItemCount(); ++index) {
        const bool isShown = !m_evolveFilter || MatchesEvolveFilter(index);
        m_isFilterEmpty &= !isShown;
        m_grid->Children()[index]->SetActive(isShown);
        GridItemTriggerEvent(index,
                             m_evolveFilter ? CellEvent::OnRecipeFilterOn : CellEvent::OnRecipeFilterOff);
    }
    ScrollRectExtensions::ResetScroll(m_scrollView.Get());
}

bool SpriteSelectPage::MatchesEvolveFilter(int32_t gridIndex) const {
    const SpriteInstance* sprite = SpriteAt(gridIndex);
    // The selected sprite cannot be an ingredient of its own evolution.
    if (!m_evolveFilter || !sprite || gridIndex >= UsableSpriteCount() || gridIndex == m_selectedGridIndex)
        return false;
    const bool isChosen = m_evolveIngredients && std::ranges::count(*m_evolveIngredients, gridIndex) > 0;
    const bool isEquipped = std::ranges::count(m_spriteSlots, gridIndex) > 0;
    // The type must be equal, but the level is a minimum: if 2 is required, a sprite at 3 fits and
    // one at 1 does not.
    return !isChosen && !isEquipped && sprite->Type() == m_evolveFilter->RequiredType() &&
           sprite->GetAbstractLevel() >= m_evolveFilter->RequiredLevel();
}

void SpriteSelectPage::RefreshEvolveRecipes(bool refreshIngredients) {
    const SpriteInstance* sprite = SpriteAt(m_selectedGridIndex);
    if (!sprite) return;
    const DurableSpriteInstance* durable = DurableSpriteAt(m_selectedGridIndex);
    // Starts the choice afresh with one empty place for each ingredient. A sprite without a recipe
    // gets no list at all, which keeps HasAllIngredients false.
    if (refreshIngredients) {
        const DurableSprite::Recipe* recipe = durable ? durable->GetEvolveRecipe() : nullptr;
        if (recipe)
            m_evolveIngredients.emplace(recipe->size(), NoIndex);
        else
            m_evolveIngredients.reset();
    }
    // Comes after the list is set up, because the widgets call GetEvolveIngredient to find out
    // what has been chosen.
    for (const Ref<SpriteEvolveRequirements>& widget :
         {m_infoEvolveRequirements, m_evolveEvolveRequirements}) {
        if (widget) widget->Refresh(*sprite);
    }
    m_evolveHint.Set(durable != nullptr);
    RefreshEvolveButton();
}

SpriteInstance* SpriteSelectPage::GetEvolveIngredient(int32_t index) const {
    if (!m_evolveIngredients || index < 0 || index >= std::ssize(*m_evolveIngredients)) return nullptr;
    return SpriteAt((*m_evolveIngredients)[index]);
}

bool SpriteSelectPage::HasAllIngredients() const {
    // No list means not ready, while a list counts as complete once no place holds NoIndex.
    return m_evolveIngredients && std::ranges::count(*m_evolveIngredients, NoIndex) == 0;
}

void SpriteSelectPage::RefreshEvolveButton() { m_evolveButtonInterable.Set(HasAllIngredients()); }

// --- Evolving ---

void SpriteSelectPage::OnConfirmEvolveClicked() {
    const std::shared_ptr<DurableSpriteInstance> sprite = SelectedDurableSprite();
    if (!sprite || !sprite->IsInEvolveLevel() || !HasAllIngredients()) return;
    // Remembered so that EvolvePaymentConfirmed can tell whether the selection has changed in the
    // meantime.
    m_currentUpgradingSprite = sprite;
    PlayerStateWriter writer("EvolveWithSpritesConfirmed");
    Vendor::RewardContent(Vendor::RewardContext(Vendor::ProductNames::SpriteUpgradeProductName), writer,
                          std::bind_front(&SpriteSelectPage::EvolvePaymentConfirmed, this), "SpriteEvolved");
    writer.Dispose();
}

void SpriteSelectPage::OnConfirmPayForEvolveClicked() {
    const std::shared_ptr<DurableSpriteInstance> sprite = SelectedDurableSprite();
    if (!sprite) return;
    m_currentUpgradingSprite = sprite;
    // Rings stand in for missing ingredients, so HasAllIngredients is not asked here.
    sprite->EvolvePayInRings(PaymentFor(sprite, &SpriteSelectPage::EvolvePaymentConfirmed));
}

bool SpriteSelectPage::EvolvePaymentConfirmed(bool success, PlayerStateWriter* writer,
                                              Vendor::VendorContext* context) {
    if (!success) return true; // the player may still choose any ingredient
    const std::shared_ptr<DurableSpriteInstance> sprite = SelectedDurableSprite();
    // The player has selected another sprite since the payment was started.
    if (!sprite || sprite != m_currentUpgradingSprite) return false;

    sprite->CompleteUpgrade(true, writer, context);
    // The ingredients are consumed while this argument is built, so the line does more than
    // report. It has to run before EndEvolution, which clears their list.
    Telemetry::A9_SpriteUpgrade(*sprite, context, ConsumeIngredients(*writer, context));
    m_onSpriteEvolved.Raise();
    // Must come after CompleteUpgrade for the new level and image, yet before the page's texts
    // move on to that level.
    ShowEvolveResult(*sprite);
    EndEvolution();
    OnTeamChanged();
    SaveTeam(*writer);
    RebuildInventory();
    AutoSelectSprite(sprite); // its new level may have moved it
    return true;
}

// Also takes the sprites that the player had chosen before deciding to pay.
std::vector<std::shared_ptr<SpriteInstance>>
SpriteSelectPage::ConsumeIngredients(PlayerStateWriter& writer, Vendor::VendorContext* context) {
    std::vector<std::shared_ptr<SpriteInstance>> used;
    for (std::size_t i = 0; m_evolveIngredients && i < m_evolveIngredients->size(); ++i) {
        const int32_t gridIndex = (*m_evolveIngredients)[i];
        // This shared pointer keeps the sprite alive once the inventory has dropped it, for the
        // calls below and for the returned list.
        const std::shared_ptr<SpriteInstance> sprite = SharedSpriteAt(gridIndex);
        // A place may be empty if the player pays with rings: with one of two places filled, only
        // that sprite is used up.
        if (!sprite) continue;
        used.push_back(sprite);
        Telemetry::A10_SpriteUsed(*sprite, Telemetry::A10_SpriteUsedType::Evolve, context);
        // The inventory has its own numbering, so the grid index is translated first. The caller
        // rebuilds the grid only after this loop, as the remaining choices are still grid indices.
        SpriteInventory::Instance()->Remove(InventoryIndexAt(gridIndex), writer);
        OnSpriteRemoved(gridIndex);
    }
    return used;
}

void SpriteSelectPage::ShowEvolveResult(const DurableSpriteInstance& sprite) const {
    SpriteEvolveDialog::DialogProperties result;
    // The stored level counts from 0, so a sprite that has just reached 4 is announced as level 5.
    result.m_level = sprite.GetAbstractLevel() + 1;
    result.m_name = m_currentSpriteName;
    result.m_ability = m_nextSpriteAbility; // the texts still show the level before the evolution
    result.m_image = sprite.DisplayImage();
    result.m_xpReward = sprite.GetAwardedXPForCurrentLevel();
    DialogSystem::Instance()->EnqueuePage(DialogPageIdentifier::sprite_evolve_results, Value::Of(result));
}

} // namespace Zephrun
