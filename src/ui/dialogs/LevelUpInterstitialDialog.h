#pragma once

#include "core/systems/MonoSingleton.h"
#include "platform/drawing/pictures/Picture.h"
#include "shell/CharacterDefines.h"
#include "ui/pages/PageIdentifiersFwd.h"

namespace platform {
class Button;
class Image;
class Text;
} // namespace platform

namespace Zephrun {

class LevelUpInterstitialDialogLinker;

// The content of the dialog "level_up_interstitial", which announces one reward of the XP ladder.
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

    // The dialog's data.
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

        // The page "multiplierup" follows the dialog.
        bool HasMultiplier() const {
            return type == InterstitialRewardType::MultiplierUpgrade ||
                   (type == InterstitialRewardType::Combo && !multiplierText.empty());
        }
    };

    void OnShow(const IntersititialRewardDisplayInfo& info) { SetInterstitialData(info); }
    void SetInterstitialData(const IntersititialRewardDisplayInfo& info);
    // Listeners of the OK button for a character and for a feature.
    void OnCharacterShowMe();
    void OnFeatureShowMe();
    // The layout calls this when the player closes the dialog, but not when another dialog covers it. After a
    // new multiplier, it opens the page that compares it with the old one.
    void OnClosed();

private:
    void OfferToShowMore(void (LevelUpInterstitialDialog::*showMe)());

    // One layout for each kind of reward, of which the page shows none at first. The features "Sprites" and
    // "Events" have their own.
    Ref<Object> characterTemplate;
    Ref<Object> spriteTemplate;
    Ref<Object> eventTemplate;
    Ref<Object> prizeboxTemplate;
    Ref<Object> multiplierTemplate;
    Ref<Object> comboTemplate;

    Ref<platform::Button> okButton;
    Ref<Object> laterButton; // shown when the OK button leads to another page
    Ref<platform::Text> levelText;
    Ref<platform::Text> characterName;
    Ref<platform::Image> imageForCharacters;
    Ref<platform::Text> mainTextForCharacters;
    Ref<platform::Text> secondTextForCharacters;
    Ref<platform::Text> prizeTypeText;
    Ref<platform::Image> prizeTypeImage;
    Ref<platform::Text> multiplierText;
    Ref<platform::Text> prizeTypeComboText;
    Ref<platform::Image> prizeTypeComboImage;
    Ref<platform::Text> multiplierComboText;
    Ref<LevelUpInterstitialDialogLinker> interstitialActionTrigger;

    IntersititialRewardDisplayInfo m_currentInfo;
};

} // namespace Zephrun
