/*
 * Shows the reward for the login in three places and grants it in one of them. The dialog puts the
 * prize box into the inbox and marks the reward as received in one transaction, then raises
 * FacebookRewardClaimed. The social bar and the settings page register for that event in OnStart.
 * They read the flag in the player state again when the event arrives and whenever they are
 * enabled, so neither keeps a copy of it.
 */
#include "screens/social/SocialLoginReward.h"

#include "core/events/PQEventDispatch.h"
#include "platform/interface/Text.h"
#include "platform/text/Format.h"
#include "profile/PlayerState.h"
#include "profile/PlayerStateWriter.h"
#include "profile/inbox/InboxManager.h"
#include "profile/prizes/PrizeBox.h"
#include "profile/prizes/PrizeBoxManager.h"
#include "profile/prizes/Reward.h"
#include "screens/social/PrizeIconController.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLanguage.h"
#include "store/Vendor.h"

namespace Zephrun {

DESCRIBE(SocialBarFacebookContent, Component, Event_FacebookRewardClaimed, m_rewardContent,
         m_nonRewardContent)
DESCRIBE(SettingsFacebookPanelContent, Component, Event_FacebookRewardClaimed, m_rewardContent, m_prizeText,
         m_localisationId, m_prizeIcon)
DESCRIBE(DialogFacebookLoginConfirm, Component, AwardFacebookLogin, m_prizeText, m_prizeIcon)

namespace {

// Both the amount on display and the item sent to the inbox are looked up by this name, so a
// change here alters them together.
constexpr const char* LoginPrizeBox = "FacebookBox";

// Answers false while there is no player state, so the panels then offer the reward.
bool IsLoginRewarded() { return PlayerState::Instance() && PlayerState::Instance()->FacebookLoginRewarded; }

// Returns the amount. Without the prize box, the icon stays as it is.
int32_t ShowLoginReward(const Ref<PrizeIconController>& icon) {
    const PrizeBox* const box = PrizeBoxManager::GetPrizeBoxByName(LoginPrizeBox);
    // Only the first reward of the box is shown. If the box or that entry is missing, the callers
    // get 0 and print it as the amount.
    const Reward* const reward = box ? box->GetRewardByIndex(0) : nullptr;
    if (!reward) return 0;
    const VendorProduct* const product = Vendor::GetProduct(reward->ProductID());
    // A reward without a known product keeps the old icon, but its amount is still returned.
    if (icon && product) icon->RefreshImageWithType(product->Category());
    return reward->RewardInteger();
}

} // namespace

// --- The social bar ---

void SocialBarFacebookContent::OnStart() {
    PQEventDispatch::RegisterInterest(EventNames::FacebookRewardClaimed, this);
}

void SocialBarFacebookContent::OnEnable() { Refresh(); }

void SocialBarFacebookContent::Event_FacebookRewardClaimed() {
    // A disabled panel can ignore the event, because OnEnable refreshes it before it is seen
    // again.
    if (IsActiveAndEnabled()) Refresh();
}

bool SocialBarFacebookContent::ShouldShowReward() { return !IsLoginRewarded(); }

void SocialBarFacebookContent::Refresh() {
    // The two objects are switched as a pair, one on and the other off. If either is not assigned,
    // neither is touched.
    if (!m_rewardContent || !m_nonRewardContent) return;
    m_rewardContent->SetActive(ShouldShowReward());
    m_nonRewardContent->SetActive(!ShouldShowReward());
}

// --- The settings page ---

void SettingsFacebookPanelContent::OnStart() {
    PQEventDispatch::RegisterInterest(EventNames::FacebookRewardClaimed, this);
}

void SettingsFacebookPanelContent::OnEnable() { Refresh(); }

void SettingsFacebookPanelContent::Event_FacebookRewardClaimed() {
    // The delay matters only to a panel that is on screen. One that is enabled later reads the new
    // state at once in OnEnable.
    if (IsActiveAndEnabled()) StartRoutine(DelayedUpdate());
}

Routine SettingsFacebookPanelContent::DelayedUpdate() {
    co_await Seconds(1.5f); // until the dialog that grants the reward is gone
    Refresh();
}

bool SettingsFacebookPanelContent::HasPlayerBeenRewardedForFacebookLogin() { return IsLoginRewarded(); }

void SettingsFacebookPanelContent::Refresh() {
    // Without this object the text and the icon are not filled in either, since
    // PopulateFacebookReward is called from here only after the check.
    if (!m_rewardContent) return;
    m_rewardContent->SetActive(!HasPlayerBeenRewardedForFacebookLogin());
    PopulateFacebookReward();
}

void SettingsFacebookPanelContent::PopulateFacebookReward() {
    const int32_t amount = ShowLoginReward(m_prizeIcon);
    if (m_prizeText) m_prizeText->text = Format(PQLanguage::GetText(m_localisationId), amount);
}

// --- The dialog ---

void DialogFacebookLoginConfirm::OnEnable() { PopulateFacebookReward(); }

void DialogFacebookLoginConfirm::PopulateFacebookReward() {
    const int32_t amount = ShowLoginReward(m_prizeIcon);
    if (m_prizeText) m_prizeText->text = ToText(amount, ",");
}

void DialogFacebookLoginConfirm::AwardFacebookLogin() {
    if (IsLoginRewarded()) return; // a double tap must not grant a second box
    // One transaction, so that a game that is killed now has either both changes or neither.
    PlayerStateWriter writer("Facebook Login Reward");
    InboxManager::AddItem(LanguageStringIdentifier::LABEL_FACEBOOK_PRIZE,
                          LanguageStringIdentifier::LABEL_FACEBOOK_INFO, LoginPrizeBox, 1, writer);
    writer.PlayerState.MarkFacebookLoginRewardAsReceived();
    writer.Dispose();
    // Raised only after the writer is disposed of, since the listeners look up the flag in the
    // player state and must find the finished change there.
    PQEventDispatch::GenerateEvent(EventNames::FacebookRewardClaimed);
}

} // namespace Zephrun
