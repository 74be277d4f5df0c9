#pragma once

#include "core/Platform.h"
#include "shell/text/LanguageStringIdentifierFwd.h"

namespace platform {
class Text;
}

// Everything that shows or grants the reward for the first login to the social account: the prize box
// "FacebookBox", which the player claims from the inbox.
namespace Zephrun {

class PrizeIconController;

// The login panel of the social bar. It switches to its plain look once the reward is granted.
class SocialBarFacebookContent : public Component {
    REFLECTED
public:
    static bool ShouldShowReward();

protected:
    void OnStart() override;
    void OnEnable() override;

private:
    void Event_FacebookRewardClaimed();
    void Refresh();

    Ref<Object> m_rewardContent;
    Ref<Object> m_nonRewardContent;
};

// The social panel of the settings page. It names the reward until that is granted.
class SettingsFacebookPanelContent : public Component {
    REFLECTED
public:
    static bool HasPlayerBeenRewardedForFacebookLogin();
    void PopulateFacebookReward();

protected:
    void OnStart() override;
    void OnEnable() override;

private:
    void Event_FacebookRewardClaimed();
    Routine DelayedUpdate();
    void Refresh();

    Ref<Object> m_rewardContent;
    Ref<Text> m_prizeText;
    LanguageStringIdentifier m_localisationId{}; // a format for the amount
    Ref<PrizeIconController> m_prizeIcon;
};

// The content of the dialog "facebook_login_confirm", which shows the reward and grants it.
class DialogFacebookLoginConfirm : public Component {
    REFLECTED
public:
    // Does nothing if the player already has the reward.
    void AwardFacebookLogin();
    void PopulateFacebookReward();

protected:
    void OnEnable() override;

private:
    Ref<Text> m_prizeText;
    Ref<PrizeIconController> m_prizeIcon;
};

} // namespace Zephrun
