#pragma once

#include "platform/drawing/Color.h"
#include "shell/CharacterDefines.h"
#include "ui/binding/PropertyReference.h"
#include "ui/pages/MenuPage.h"

namespace platform {
class Button;
}

namespace Zephrun {

class Carousel;
class CharacterAbilityLevels;
class CharacterSlotSpecificContent;
class PlayerState;
class PlayerStateWriter;

// The team builder: the menu page on which the player fills the three slots from a carousel of all characters
// and upgrades them. It edits a copy of the team, which it stores when it is hidden.
class CharacterSelectPage : public MenuPage {
    REFLECTED
public:
    using Type = CharacterDefines::Type;
    using Slots = std::array<Type, CharacterDefines::MaxLoadedCharacters>;
    enum class SelectMode : int32_t { CharacterLeft = 0, CharacterCentre = 1, CharacterRight = 2 };

    // Null unless the page is loaded.
    static CharacterSelectPage* Instance() { return Shared().Page.Get(); }
    // The slot that the page opens on.
    static SelectMode ScreenSelectMode() { return Shared().s_screenSelectMode; }
    static void SetScreenSelectMode(SelectMode mode) { Shared().s_screenSelectMode = mode; }

    void Show(const Value& parameters) override;
    void Hide() override;
    void StoreChanges() override;

    // --- The team ---

    int32_t CurrentCharacterSlot() const { return m_currentCharacterSlot; }
    Type CurrentlySelectedCharacter() const { return m_characterSlots[m_currentCharacterSlot]; }
    int32_t SelectedCharacterLevel() const;
    // False for an empty slot.
    bool IsFullyUpgraded() const;
    Type GetCharacterInSlot(int32_t slot) const { return m_characterSlots.at(slot); }
    // These return false, and leave `slot` as it is, if there is no such slot.
    bool InTeam(Type character, int32_t& slot) const;
    bool GetEmptySlot(int32_t& slot) const { return InTeam(Type::None, slot); }
    bool AnySelectedCharacterIsLocked() const;

    void CurrentCharacterSlotChanged(int32_t slot);
    void AddToCurrentSlot(Type character);
    // A member of the team swaps places with the character in the current slot. A new member takes the slot,
    // and the displaced character moves to an empty slot or leaves the team.
    void UpdateCharacterSlots(Type character);

    // Stores the team, and makes it the one that DialogGeneralInformationConfirm() returns to. Without a
    // writer it records its own transaction.
    void SaveTeam(PlayerStateWriter* writer);
    void SaveTeamFromDoneButton();
    // Discards the changes and leaves the page.
    void DialogGeneralInformationConfirm();

    // --- Purchases ---

    void PurchaseCharacter();
    // Call this when the player has bought a character. The character joins the team, if the page is loaded,
    // and a dialog presents it.
    static void UpdatePurchaseState(Type character);
    // Buys the next level of the current character.
    void UpgradeAbilityLevel();
    // The same, but leaves the levels that cost premium rings to the dialog with the character's details. Its
    // button is at another place, so taps that were meant for gold never pay them.
    void OnUpgradeButton();
    // Buys the next level of any character. The page shows it if it is loaded.
    static void Upgrade(Type character);
    void UpgradeConfirmed();
    // Sets `point` to 1 or 2 if the current character is one level past its first or second evolution.
    // Otherwise `point` stays as it is.
    void GetEvolvePoint(int32_t& point) const;

    // Shows the current character in CharacterSelectedInfo again.
    void UpdateCharacterSelected();
    void OnShowRunnersButtonClicked();

protected:
    void OnCreate() override;
    void OnStart() override;

private:
    struct SharedState {
        Ref<CharacterSelectPage> Page;
        SelectMode s_screenSelectMode = SelectMode::CharacterCentre;
        SelectMode s_lastScreenSelectMode = SelectMode::CharacterCentre;
    };
    static SharedState& Shared() { return Engine::State<SharedState>(); }

    void Event_PlayerStateLoadComplete(const PlayerState& profile);

    void ReadTeam();
    void ShowTeam();
    void SelectSlot(int32_t slot);
    void AddPurchasedCharacter(Type character);
    void OnTeamChanged();
    void UpdateSlotInformation();
    void UpdateTeamView() const;
    void ShowAbilityLevel();
    void RefreshUpgradeAbilityButton();
    void RefreshButtons(const CharacterAbilityLevels* levels);
    void RefreshTexts(const CharacterAbilityLevels& levels);
    void UpdateBannerGradients() const;
    void UpdateCarouselBorders() const;
    Carousel* FindCarousel() const;
    void UpdateCarouselLocks() const;

    Slots m_characterSlots{};
    Slots m_characterSlotAtStart{}; // the team that is stored
    int32_t m_currentCharacterSlot = 1;
    std::vector<Ref<CharacterSlotSpecificContent>> m_characterSlotSpecificContent;

    // The texts of the current character. They are empty for an empty slot.
    std::string m_characterName;
    std::string m_coreAbilityName;
    std::string m_characterUpgradableAbilityName;
    std::string m_characterUpgradableAbilityNameShort;
    std::string m_characterUpgradableAbilityValue;
    std::string m_characterUpgradableAbilityValuePrefix;
    std::string m_characterScoreBonus; // the ability with its value, such as "Distance +25%"
    std::string m_characterNextLevelBenefit;
    std::string m_characterPurchaseCost;

    std::vector<Ref<Object>> m_abilityLevelDisplay; // the five pips
    PropertyReference m_purchaseCharacterInteraction;
    PropertyReference m_purchaseCharacterButton;
    Ref<Object> m_purchaseCharacterCost; // its parent has a ProductPriceHelper
    PropertyReference m_abilityUpgradeButton;
    Ref<Button> m_abilityUpgradeInteractive;
    Ref<Object> m_abilityUpgradeCost; // its parent has a ProductPriceHelper
    PropertyReference m_abilityEvolveButton;
    Ref<Button> m_showRunnersButton; // opens another page, from which the player returns to the current slot
    Ref<Button> m_infoButtonInteraction;
    PropertyReference SubAbility1ColourProperty;
    PropertyReference SubAbility2ColourProperty;

    EventList m_onShowCharacter;
    EventList m_onFilledSlotSelected;
    EventList m_onEmptySlotSelected;
    EventList m_onUpgraded;

    Color SubAbility1LockedColour;
    Color SubAbility1UnLockedColour;
    Color SubAbility2LockedColour;
    Color SubAbility2UnLockedColour;
    Color m_charBorderColourUnselected;
    Color m_charBorderColourInTeam;
};

} // namespace Zephrun
