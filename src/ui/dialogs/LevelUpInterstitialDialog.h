#pragma once

#include "core/systems/MonoSingleton.h"
#include "platform/drawing/pictures/Picture.h"
#include "shell/CharacterDefines.h"
#include "ui/pages/PageIdentifiers.h"

namespace Zephrun {

// The content of the dialog "level_up_interstitial", which announces one reward of the XP ladder each time it
// is shown. ProgressLadderManager queues the rewards.
// PENDING: LevelUpInterstitialDialog. Placeholder: the dialog has no page.
class LevelUpInterstitialDialog : public MonoSingleton<LevelUpInterstitialDialog> {
    REFLECTED
public:
    enum class InterstitialRewardType : int32_t {
        Feature = 0,
        Character = 1,
        PrizeBox = 2,
        MultiplierUpgrade = 3,
        Combo = 4, // a multiplier and a prize box of the same level
    };

    struct IntersititialRewardDisplayInfo {
        InterstitialRewardType type{};
        int32_t level = 0; // counted from 0
        std::string multiplierText;
        std::string prizeboxText;
        std::string characterName; // or the feature's name
        std::string characterShortAbility;
        std::string characterLongAbility;
        CharacterDefines::Type characterType = CharacterDefines::Type::None;
        MenuPageIdentifier showMeTargetPage{};
        std::shared_ptr<Picture> characterPrizeboxImage;
    };
};

} // namespace Zephrun
