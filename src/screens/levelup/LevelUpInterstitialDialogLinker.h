#pragma once

#include "core/Platform.h"
#include "shell/CharacterDefines.h"
#include "ui/pages/PageIdentifiersFwd.h"

namespace Zephrun {

// Takes the player from the level-up dialog to the reward that it announces.
class LevelUpInterstitialDialogLinker : public Component {
    REFLECTED
public:
    // Opens the team builder and, above it, the details of the character.
    void OnCharacterShowMe(CharacterDefines::Type character);
    void OnFeatureShowMe(MenuPageIdentifier targetPage);

private:
    Routine ShowCharacterInfo(CharacterDefines::Type character);
};

} // namespace Zephrun
