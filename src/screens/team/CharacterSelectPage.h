#pragma once

#include "platform/objects/Engine.h"
#include "shell/CharacterDefines.h"

namespace Zephrun {

class PlayerStateWriter;

// The menu page on which the player builds the team.
// PENDING: CharacterSelectPage. Placeholder: it only remembers the slot that the page opens on.
class CharacterSelectPage {
public:
    enum class SelectMode : int32_t { CharacterLeft = 0, CharacterCentre = 1, CharacterRight = 2 };

    static SelectMode ScreenSelectMode() { return platform::Engine::State<SelectionState>().Mode; }
    static void SetScreenSelectMode(SelectMode mode) {
        platform::Engine::State<SelectionState>().Mode = mode;
    }

    // PENDING: CharacterSelectPage. There is no instance, and so no working team.
    static CharacterSelectPage* Instance() { return nullptr; }
    CharacterDefines::Type GetCharacterInSlot(int32_t /*slot*/) const { return CharacterDefines::Type::None; }
    // Shows the character of the current slot in CharacterSelectedInfo again.
    void UpdateCharacterSelected() {}
    // Buys the next level of the character in the current slot.
    void UpgradeAbilityLevel() {}

    // PENDING: CharacterSelectPage. These two do nothing.
    // Refreshes the lock marks after a purchase, and reveals the new character.
    static void UpdatePurchaseState(CharacterDefines::Type /*character*/) {}
    // Stores the team that the page shows.
    static void SaveTeam(PlayerStateWriter& /*writer*/) {}

private:
    struct SelectionState {
        SelectMode Mode = SelectMode::CharacterCentre;
    };
};

} // namespace Zephrun
