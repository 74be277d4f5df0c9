#include "screens/sprites/SpriteSelectPage.h"

#include "content/sprites/DurableSpriteInstance.h"
#include "content/sprites/SpriteColourModifier.h"
#include "core/events/PQEventDispatch.h"
#include "core/objects/ScrollRectExtensions.h"
#include "platform/interface/Text.h"
#include "profile/PlayerStateWriter.h"
#include "profile/SpriteInventory.h"
#include "screens/sprites/SpriteEvolveRequirements.h"
#include "screens/sprites/SpriteImageSelector.h"
#include "screens/sprites/SpriteSlotController.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLanguage.h"
#include "ui/stacks/MenuSystem.h"
#include "ui/store/ProductPriceHelper.h"

namespace Zephrun {

DESCRIBE_RECORD(SpriteSelectPage::PipUIData, m_pip, m_levelTextObject, m_levelText)
DESCRIBE(SpriteSelectPage, MenuPage, SelectedSlot, SlotChanged, OnEquipButton, HasSprites, IsInventoryEmpty,
         CurrentSpriteName, CurrentSpriteAbility, NextSpriteAbility, NextUpgradeAbility, CurrentSpriteLevel,
         CurrentSpriteSalePrice, CurrentSpriteUpgradeIndex, DialogGeneralInformationConfirm,
         OnSellSpriteButton, OnUpgradeClicked, EvolvePanelActive, OnEvolveClicked, OnEvolveIngredientClicked,
         SelectedIngredient, IsFilterEmpty, IsAtMaxLevel, OnConfirmEvolveClicked,
         OnConfirmPayForEvolveClicked, InventoryRows, OnAddRowButton, Event_PlayerStateLoadComplete,
         m_gridItemTemplate, m_grid, m_scrollView, m_gridRowSize, m_addRowButton, m_infoPanelImage,
         m_buttonPanelImage, m_slotImages, m_slotControllers, m_upgradeButton, m_evolveButton, m_pips,
         m_nextUpgradeTextObject, m_nextUpgradeString, m_infoEvolveRequirements, m_evolveEvolveRequirements,
         m_evolveHint, m_evolveButtonInterable, m_evolveKorrinRingCost, m_spritePointer, m_equipPointer,
         m_onDurableSpriteSelected, m_onConsumableSpriteSelected, m_onNoSpriteSelected, m_onSpriteEquipped,
         m_onSpriteUnequipped, m_onSpriteSold, m_onUpgradeConfirmed, m_onSpriteEvolved)

// --- The page ---

void SpriteSelectPage::OnCreate() {
    MenuPage::OnCreate();
    Engine::State<Ref<SpriteSelectPage>>() = this;
    for (Object* hidden : {m_gridItemTemplate.Get(), m_addRowButton.Get()}) {
        if (hidden) hidden->SetActive(false);
    }
    for (auto* modifier : Owner().GetAllInSubtree<SpriteColourModifier>(Object::Include::Inactive))
        m_colourModifiers.push_back(modifier);
}

void SpriteSelectPage::OnStart() {
    MenuPage::OnStart();
    // The inventory replaces its sprites first.
    PQEventDispatch::RegisterInterest(EventNames::PlayerStateLoadComplete, this,
                                      PQEventDispatch::Priority::Low);
}

bool SpriteSelectPage::IsCurrentPage() const { return MenuSystem::Instance()->CurrentPage() == this; }

void SpriteSelectPage::Show(const Value& parameters) {
    MenuPage::Show(parameters);
    ScrollRectExtensions::ResetScroll(m_scrollView.Get());
    ReadProfile();
}

// The grid stays until the page has faded out.
void SpriteSelectPage::Hide() {
    MenuPage::Hide();
    SaveTeamIfDirty("SpriteSelectPage.Hide");
}

void SpriteSelectPage::HideComplete() {
    MenuPage::HideComplete();
    m_evolvePanelActive = false;
    ClearGrid();
}

void SpriteSelectPage::StoreChanges() { SaveTeamIfDirty("SpriteSelectPage.StoreChanges"); }

// A download has replaced every sprite instance, and perhaps the whole inventory.
void SpriteSelectPage::Event_PlayerStateLoadComplete(const PlayerState&) {
    m_currentUpgradingSprite = nullptr;
    m_autoSelectSprite = nullptr;
    m_dirty = false;
    if (IsCurrentPage() && !IsClosing()) ReadProfile();
}

void SpriteSelectPage::ReadProfile() {
    m_evolvePanelActive = m_buildInventory = m_dirty = false;
    m_evolveFilter.reset();
    m_evolveIngredients.reset();
    m_spriteToSellIndex = m_selectedGridIndex = NoIndex;
    m_spriteSlots.fill(NoIndex);
    BuildInventory();
    ReadSlots();
    ResumeTutorial();
    if (auto* buttons = Owner().GetInSubtree<SpriteSlotLock>()) buttons->ReassessSlotButtons();
    SelectDesiredSlot();
    SelectSprite(m_spriteSlots[m_selectedSlot], m_selectedSlot);
}

void SpriteSelectPage::OnFrame() {
    MenuPage::OnFrame();
    if (m_autoSelectSprite && IsCurrentPage()) AutoSelect();
}

void SpriteSelectPage::OnLate() {
    MenuPage::OnLate();
    if (!IsCurrentPage() || IsClosing()) return;
    // A payment that ends late can bring a sprite while the page is open.
    const bool hasNewSprites = SpriteInventory::GetNumSprites() > std::ssize(m_inventoryIndices);
    if (m_buildInventory || hasNewSprites) RebuildNow();
}

// --- Selection ---

bool SpriteSelectPage::OnInteractionButton(int32_t gridIndex) {
    const SpriteGridItem* cell = GridItem(gridIndex);
    if (!cell || cell->Locked() || cell->ItemType() == CellType::None || cell->ItemType() == CellType::Empty)
        return false;
    if (m_evolvePanelActive)
        ChooseIngredient(gridIndex);
    else if (gridIndex != m_selectedGridIndex && SpriteAt(gridIndex))
        SelectSprite(gridIndex, m_selectedSlot);
    return true;
}

void SpriteSelectPage::SelectSprite(int32_t gridIndex, int32_t slot) {
    using enum SpriteSlotController::Event;
    if (m_evolvePanelActive) EndEvolution();
    SpriteSlotController* controller = m_slotControllers.at(slot).Get();
    GridItemTriggerEvent(m_selectedGridIndex, CellEvent::OnDeselect);
    const std::shared_ptr<SpriteInstance> sprite = SharedSpriteAt(gridIndex);
    m_selectedGridIndex = sprite ? gridIndex : NoIndex;
    if (!sprite) {
        if (controller) controller->TriggerEvent(OnSelectedNoSprite);
        m_onNoSpriteSelected.Raise();
        return OnTeamChanged();
    }
    GridItemTriggerEvent(gridIndex, CellEvent::OnSelect);
    const bool isDurable = sprite->Type() == SpriteDefines::SpriteType::Durable;
    (isDurable ? m_onDurableSpriteSelected : m_onConsumableSpriteSelected).Raise();
    if (controller)
        controller->TriggerEvent(isDurable ? OnSelectedDurableSprite : OnSelectedConsumableSprite);
    OnTeamChanged();
}

// --- The display ---

void SpriteSelectPage::OnTeamChanged() {
    RefreshTexts();
    if (m_upgradeButton) {
        if (auto* price = m_upgradeButton->GetInSubtree<ProductPriceHelper>(Object::Include::Inactive))
            price->RefreshFields();
    }
    UpdateSpriteLevel();
    RefreshEvolveRecipes(true);
    RefreshSpriteImages();
    ToggleDuplicateBehaviourSprites(true);
    SetParticleSystemColours();
    PointAtSprite();
}

void SpriteSelectPage::RefreshTexts() {
    const SpriteInstance* sprite = SpriteAt(m_selectedGridIndex);
    const DurableSpriteInstance* durable = DurableSpriteAt(m_selectedGridIndex);
    m_currentSpriteUpgradeIndex = durable ? durable->GetAbstractLevel() : 0;
    m_currentSpriteLevel = durable ? ToText(durable->GetAbstractLevel() + 1) : std::string();
    if (!sprite) return;

    const std::string nextEffect = durable ? durable->EffectStringAt(durable->GetNextLevel()) : std::string();
    const std::string ability = PQLanguage::GetText(sprite->Parent().AbilityStringIdentifier);
    m_currentSpriteName = PQLanguage::GetText(sprite->Parent().NameStringIdentifier);
    m_currentSpriteAbility = Format(ability, sprite->EffectString());
    m_nextSpriteAbility = Format(ability, nextEffect);
    m_nextUpgradeAbility = Format(PQLanguage::GetText(m_nextUpgradeString), nextEffect);
    m_currentSpriteSalePrice = sprite->RingBreakdownValue();
    if (durable && m_nextUpgradeTextObject) m_nextUpgradeTextObject->SetActive(!durable->IsAtMaxLevel());
}

bool SpriteSelectPage::IsAtMaxLevel() const {
    const DurableSpriteInstance* sprite = DurableSpriteAt(m_selectedGridIndex);
    return sprite && sprite->IsAtMaxLevel();
}

void SpriteSelectPage::UpdateSpriteLevel() {
    if (!SpriteAt(m_selectedGridIndex)) return;
    const DurableSpriteInstance* sprite = DurableSpriteAt(m_selectedGridIndex);
    const bool canGrow = sprite && !sprite->IsAtMaxLevel();
    if (m_upgradeButton) m_upgradeButton->SetActive(canGrow && !sprite->IsInEvolveLevel());
    if (m_evolveButton) m_evolveButton->SetActive(canGrow && sprite->IsInEvolveLevel());
    if (!sprite) return;
    for (int32_t i = 0; i < std::ssize(m_pips); ++i) {
        const PipUIData& pip = m_pips[i];
        const bool isLast = i == sprite->PositionInPhase();
        if (pip.m_pip) pip.m_pip->SetActive(i <= sprite->PositionInPhase());
        if (pip.m_levelTextObject) pip.m_levelTextObject->SetActive(isLast);
        if (pip.m_levelText) pip.m_levelText->text = isLast ? m_currentSpriteLevel : std::string();
    }
}

void SpriteSelectPage::RefreshSpriteImages() {
    for (const Ref<SpriteSlotImageSelector>& image : m_slotImages) {
        if (!image) continue;
        image->SetSprite(SharedSpriteAt(m_spriteSlots.at(image->Slot())),
                         SpriteSlotImageSelector::IsThisSlotUnlocked(image->Slot()));
    }
    for (const Ref<SpriteImageSelector>& image : {m_infoPanelImage, m_buttonPanelImage}) {
        if (image) image->SetSprite(SharedSpriteAt(m_selectedGridIndex), true);
    }
}

void SpriteSelectPage::SetParticleSystemColours() {
    const SpriteInstance* sprite = SpriteAt(m_spriteSlots[m_selectedSlot]);
    for (const Ref<SpriteColourModifier>& modifier : m_colourModifiers) {
        if (!modifier) continue;
        if (sprite)
            modifier->SetColours(sprite->Parent().PrimaryColour(), sprite->Parent().SecondaryColour());
        else
            modifier->ResetColours();
    }
}

} // namespace Zephrun
