#pragma once

#include "content/sprites/DurableSprite.h"
#include "screens/sprites/SpriteGridItem.h"
#include "store/Vendor.h"
#include "ui/binding/PropertyReference.h"
#include "ui/pages/MenuPage.h"

namespace platform {
class ScrollView;
class Text;
} // namespace platform

namespace Zephrun {

class DurableSpriteInstance;
class PlayerState;
class SpriteColourModifier;
class SpriteEvolveRequirements;
class SpriteImageSelector;
class SpriteInstance;
class SpriteSlotController;
class SpriteSlotImageSelector;

// The menu page of the companion sprites: the inventory, the three slots that fly along, and everything that
// can be done with a sprite. Its sources are named after these topics.
//
// A sprite has an inventory index in SpriteInventory and a grid index, which is the position of its cell. The
// page stores grid indices, and renumbers them whenever the grid changes.
class SpriteSelectPage : public MenuPage {
    REFLECTED
public:
    static constexpr int32_t NoIndex = -1;

    // One of the marks that show the level within the current phase.
    struct PipUIData {
        REFLECTED_RECORD
        Ref<Object> m_pip;
        Ref<Object> m_levelTextObject;
        Ref<Text> m_levelText;
    };

    // The page stays loaded, so this is null only before the interface has been set up.
    static SpriteSelectPage* Instance() { return Engine::State<Ref<SpriteSelectPage>>().Get(); }

    void Show(const Value& parameters) override;
    void Hide() override;
    void HideComplete() override;
    void StoreChanges() override;

    // --- For other pages ---

    // The slot that the page selects when it opens next.
    void SetDesiredSlot(int32_t slot) { m_desiredSlot = slot; }
    // Selects the sprite in the page's next frame.
    void AutoSelectSprite(std::shared_ptr<SpriteInstance> instance) {
        m_autoSelectSprite = std::move(instance);
    }
    // Rebuilds the grid at the end of the frame.
    void RebuildInventory() { m_buildInventory = true; }
    // The sprite whose upgrade or evolution was started last.
    DurableSpriteInstance* CurrentUpgradingSprite() const { return m_currentUpgradingSprite.get(); }

    // --- Slots and equipping ---

    int32_t SelectedSlot() const { return m_selectedSlot; }
    void SlotChanged(int32_t slot);
    void OnEquipButton();
    bool IsSlotEmpty(int32_t slot) const { return m_spriteSlots.at(slot) == NoIndex; }
    // Discards the changes since the last save, and goes back.
    void DialogGeneralInformationConfirm();

    // --- The grid ---

    // Called by the cells. Returns false if the press was ignored.
    bool OnInteractionButton(int32_t gridIndex);
    bool IsGridItemInRoster(int32_t gridIndex) const;
    bool HasSprites() const;
    bool IsInventoryEmpty() const { return !HasSprites(); }

    // --- The selected sprite ---

    const std::string& CurrentSpriteName() const { return m_currentSpriteName; }
    const std::string& CurrentSpriteAbility() const { return m_currentSpriteAbility; }
    const std::string& NextSpriteAbility() const { return m_nextSpriteAbility; }
    const std::string& NextUpgradeAbility() const { return m_nextUpgradeAbility; }
    // Counted from 1; empty for a consumable sprite.
    const std::string& CurrentSpriteLevel() const { return m_currentSpriteLevel; }
    int32_t CurrentSpriteSalePrice() const { return m_currentSpriteSalePrice; }
    // The price index of the next upgrade.
    int32_t CurrentSpriteUpgradeIndex() const { return m_currentSpriteUpgradeIndex; }
    bool IsAtMaxLevel() const;

    // --- Sale ---

    void OnSellSpriteButton();
    void OnSellSpriteConfirmed();

    // --- Upgrades. The methods that get a writer end a purchase, and return false to leave it uncharged. ---

    void OnUpgradeClicked();
    bool UpgradeConfirmed(bool success, PlayerStateWriter* writer, Vendor::VendorContext* context);

    // --- Evolution ---

    bool EvolvePanelActive() const { return m_evolvePanelActive; }
    void OnEvolveClicked();
    // Selects the place of the recipe that the next press on a cell fills. A negative index leaves the
    // evolution.
    void OnEvolveIngredientClicked(int32_t ingredientIndex);
    int32_t SelectedIngredient() const { return m_evolveIngredient; }
    // True if the player has no other sprite for the selected place.
    bool IsFilterEmpty() const { return m_isFilterEmpty; }
    void OnConfirmEvolveClicked();
    void OnConfirmPayForEvolveClicked();
    bool EvolvePaymentConfirmed(bool success, PlayerStateWriter* writer, Vendor::VendorContext* context);
    // Returns the sprite that was chosen for this place of the recipe, or null.
    SpriteInstance* GetEvolveIngredient(int32_t index) const;

    // --- More places ---

    // The number of rows that the player owns, which is also the price index of the next one.
    int32_t InventoryRows() const;
    void OnAddRowButton();
    void OnAddRowConfirmed();
    bool OnAddRowPaymentConfirmed(bool success, PlayerStateWriter* writer, Vendor::VendorContext* context);
    void OnAddSlotButton();
    void OnAddSlotConfirmed();
    // The slot dialog sells the slots. This purchase gives nothing, so it must not be charged either.
    bool OnAddSlotPaymentConfirmed(bool, PlayerStateWriter*, Vendor::VendorContext*) { return false; }

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;
    void OnLate() override;

private:
    using CellType = SpriteGridItem::Type;
    using CellEvent = SpriteGridItemEvents::Event;
    using PurchaseStep = bool (SpriteSelectPage::*)(bool, PlayerStateWriter*, Vendor::VendorContext*);
    static constexpr std::size_t SlotCount = SpriteDefines::MaxLoadedSprites;

    void Event_PlayerStateLoadComplete(const PlayerState& state);
    bool IsCurrentPage() const;
    // Builds the grid and the slots from the profile.
    void ReadProfile();

    // --- Grid ---

    void ClearGrid();
    void BuildInventory();
    void RebuildNow();
    void CreateGridItem(int32_t gridIndex);
    void PlaceAddRowButton();
    static bool SpriteItemComparer(const SpriteInstance& a, const SpriteInstance& b);
    void AutoSelect();
    // Replaces every stored grid index by the operation's result.
    template <class Operation>
    void MapGridIndices(Operation operation) {
        for (int32_t& index : m_spriteSlots) index = operation(index);
        for (int32_t* index : {&m_selectedGridIndex, &m_spriteToSellIndex}) *index = operation(*index);
        if (!m_evolveIngredients) return;
        for (int32_t& index : *m_evolveIngredients) index = operation(index);
    }
    void OnSpriteRemoved(int32_t gridIndex);

    // These return null for an index without a cell or a sprite.
    SpriteGridItem* GridItem(int32_t gridIndex) const;
    SpriteInstance* SpriteAt(int32_t gridIndex) const;
    DurableSpriteInstance* DurableSpriteAt(int32_t gridIndex) const;
    std::shared_ptr<SpriteInstance> SharedSpriteAt(int32_t gridIndex) const;
    std::shared_ptr<DurableSpriteInstance> SelectedDurableSprite() const;
    int32_t InventoryIndexAt(int32_t gridIndex) const;
    int32_t GridIndexOf(int32_t inventoryIndex) const;
    int32_t GridItemCount() const;
    // The number of cells that hold a sprite within the places that the player owns.
    int32_t UsableSpriteCount() const;
    // These do nothing for an index without a cell.
    void GridItemTriggerEvent(int32_t gridIndex, CellEvent event) const;
    void GridItemSetLocked(int32_t gridIndex, bool isLocked, CellEvent event) const;
    void GridItemSetEquip(int32_t gridIndex, bool isEquipped) const;

    // --- Selection and slots ---

    void SelectSprite(int32_t gridIndex, int32_t slot);
    void DeSelectSlot(int32_t slot);
    void SelectDesiredSlot();
    void DoEquip(int32_t gridIndex, int32_t slot);
    void DoUnequip(int32_t slot);
    void ToggleDuplicateBehaviourSprites(bool disable);
    bool IsAbilityInOtherSlot(int32_t gridIndex) const;
    void ReadSlots();
    void SaveTeam(PlayerStateWriter& writer);
    void SaveTeamIfDirty(const char* description);

    // --- The display ---

    void OnTeamChanged();
    void RefreshTexts();
    void UpdateSpriteLevel();
    void RefreshSpriteImages();
    void SetParticleSystemColours();

    // --- The tutorial ---

    bool HasEquippedSprite() const;
    void ResumeTutorial() const;
    void PointAtSprite();

    // --- Sale, upgrade and evolution ---

    void RemoveSprite(int32_t gridIndex, PlayerStateWriter& writer);
    // A completion that runs `step` only if the sprite can still get the level that was paid for.
    Vendor::OnPurchaseComplete PaymentFor(const std::shared_ptr<DurableSpriteInstance>& sprite,
                                          PurchaseStep step);
    bool CanBuyRow() const;
    void EndEvolution();
    void ChooseIngredient(int32_t gridIndex);
    void FilterInventory();
    bool MatchesEvolveFilter(int32_t gridIndex) const;
    void RefreshEvolveRecipes(bool refreshIngredients);
    void RefreshEvolveButton();
    bool HasAllIngredients() const;
    std::vector<std::shared_ptr<SpriteInstance>> ConsumeIngredients(PlayerStateWriter& writer,
                                                                    Vendor::VendorContext* context);
    void ShowEvolveResult(const DurableSpriteInstance& sprite) const;

    // --- Set in the layout ---

    Ref<Object> m_gridItemTemplate;
    Ref<Object> m_grid;
    Ref<ScrollView> m_scrollView;
    int32_t m_gridRowSize = 4;
    Ref<Object> m_addRowButton; // the template of the button that buys another row
    Ref<SpriteImageSelector> m_infoPanelImage;
    Ref<SpriteImageSelector> m_buttonPanelImage;
    std::vector<Ref<SpriteSlotImageSelector>> m_slotImages;
    std::vector<Ref<SpriteSlotController>> m_slotControllers;
    Ref<Object> m_upgradeButton;
    Ref<Object> m_evolveButton;
    std::vector<PipUIData> m_pips;
    Ref<Object> m_nextUpgradeTextObject;
    LanguageStringIdentifier m_nextUpgradeString{};
    Ref<SpriteEvolveRequirements> m_infoEvolveRequirements;
    Ref<SpriteEvolveRequirements> m_evolveEvolveRequirements;
    PropertyReference m_evolveHint;
    PropertyReference m_evolveButtonInterable;
    PropertyReference m_evolveKorrinRingCost;
    // The templates of the tutorial's hand, for a sprite and for the equip button of the selected one.
    Ref<Object> m_spritePointer;
    Ref<Object> m_equipPointer;
    EventList m_onDurableSpriteSelected = EventList::Of<>();
    EventList m_onConsumableSpriteSelected = EventList::Of<>();
    EventList m_onNoSpriteSelected = EventList::Of<>();
    // Raised only when the player equips or removes a sprite.
    EventList m_onSpriteEquipped = EventList::Of<>();
    EventList m_onSpriteUnequipped = EventList::Of<>();
    EventList m_onSpriteSold = EventList::Of<>();
    EventList m_onUpgradeConfirmed = EventList::Of<>();
    EventList m_onSpriteEvolved = EventList::Of<>();

    // --- State ---

    std::vector<int32_t> m_inventoryIndices; // by grid index
    std::array<int32_t, SlotCount> m_spriteSlots{NoIndex, NoIndex, NoIndex};
    int32_t m_selectedSlot = 1;
    int32_t m_desiredSlot = 1;
    int32_t m_selectedGridIndex = NoIndex;
    int32_t m_spriteToSellIndex = NoIndex;
    bool m_dirty = false; // m_spriteSlots has changes that are not in the profile
    bool m_buildInventory = false;
    int32_t m_newPlaces = 0; // bought since the grid was built
    std::vector<Ref<SpriteColourModifier>> m_colourModifiers;
    Ref<Object> m_pointer; // the copy that lies on a cell
    std::shared_ptr<SpriteInstance> m_autoSelectSprite;
    std::shared_ptr<DurableSpriteInstance> m_currentUpgradingSprite;

    bool m_evolvePanelActive = false;
    std::optional<SpriteEvolveIngredient> m_evolveFilter; // hides the cells that do not match
    bool m_isFilterEmpty = false;
    int32_t m_evolveIngredient = NoIndex; // the place of the recipe that is being filled
    // The chosen grid index for each place of the recipe. Not set if the selected sprite has no recipe.
    std::optional<std::vector<int32_t>> m_evolveIngredients;

    std::string m_currentSpriteName = "Sprite Name";
    std::string m_currentSpriteAbility = "Sprite Ability";
    std::string m_nextSpriteAbility = "Sprite Ability";
    std::string m_nextUpgradeAbility = "Next Upgrade Ability";
    std::string m_currentSpriteLevel = "LVL";
    int32_t m_currentSpriteSalePrice = 1000;
    int32_t m_currentSpriteUpgradeIndex = 0;
};

} // namespace Zephrun
