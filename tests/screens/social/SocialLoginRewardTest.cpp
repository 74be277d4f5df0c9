/*
 * Checks how the social bar and the settings panel present the reward for a first login, and that
 * it is paid once. A small scene of plain groups replaces the game's social scene, so what is
 * shown can be read from which groups are active. One test follows the bar through its cycle
 * before and after a login; the other follows the reward from its dialog into the inbox and
 * through a kill.
 */
#include "screens/social/SocialLoginReward.h"
#include "profile/PlayerState.h"
#include "profile/inbox/InboxManager.h"
#include "screens/social/SocialBarController.h"
#include "server/friends/BXPluginSocial.h"
#include "tests/GameTest.h"
#include "tests/TestFolder.h"
#include "ui/stacks/DialogSystem.h"

#include <fstream>

namespace {

using namespace Zephrun;

// The items differ in what the tests need: "unused" lacks m_includeInCycle and must stay out of
// the cycle, while "login" must drop out once the player is logged in. The group names have to
// match those passed to Active.
constexpr std::string_view Layout = R"x(
<scene>
  <object name="Test Camera"><Camera isOrthographic="true" clear="Depth" layers="0" order="11"/></object>
  <canvas name="canvas" camera="Test Camera">
    <group name="bar" rect="fill">
      <SocialBarController>
        <m_contentList>
          <item m_includeInCycle="true" m_gameObject="code" m_showContent="code.SetActive(true)" m_hideContent="code.SetActive(false)"/>
          <item m_gameObject="unused" m_showContent="unused.SetActive(true)"/>
          <item m_includeInCycle="true" m_ageGated="true" m_gameObject="login" m_showContent="login.SetActive(true)"
                m_hideContent="login.SetActive(false)"/>
          <item m_includeInCycle="true" m_gameObject="invite" m_showContent="invite.SetActive(true)" m_hideContent="invite.SetActive(false)"/>
        </m_contentList>
      </SocialBarController>
      <group name="code" active="false"/>
      <group name="unused" active="false"/>
      <group name="login" active="false">
        <SocialBarFacebookContent m_rewardContent="gift" m_nonRewardContent="plain"/>
        <group name="gift"/><group name="plain" active="false"/>
      </group>
      <group name="invite" active="false"/>
    </group>
    <group name="settings" rect="fill">
      <SettingsFacebookPanelContent m_rewardContent="panel reward" m_prizeText="amount" m_prizeIcon="panel reward" m_localisationId="LABEL_FACEBOOK_EARN"/>
      <use name="panel reward" template="social/prize"/>
    </group>
  </canvas>
</scene>)x";

class SocialAccount : public GameTest {
protected:
    SocialAccount() {
        // The layout must be in place before the scene is loaded below.
        ReplaceData("scenes/social.xml", Layout);
        Start();
        Scenes::Load("social");
        RunFor(2); // its contents change every 15 seconds from now on
    }
    static std::string Active(std::initializer_list<const char*> names) {
        std::string active;
        for (const char* name : names) {
            // The canvas is the last root, after the camera. An object counts only if its parents
            // are active too, so "gift" is missing from the result while the bar shows something
            // other than "login". Names come out in the order of the argument, each followed by a
            // space.
            if (Scenes::Find("social")->Roots().back()->FindDescendant(name)->IsActiveInHierarchy())
                active += std::string(name) + " ";
        }
        return active;
    }
    // What the bar shows in the next 45 seconds.
    std::string WatchBar() {
        std::string seen;
        // The looks are as far apart as the changes, so each one sees the next content. The last
        // wait moves the bar on once more before the caller continues.
        for (int i = 0; i < 3; ++i) {
            seen += Active({"code", "unused", "login", "invite"});
            RunFor(15);
        }
        return seen;
    }
};

TEST_F(SocialAccount, TheBarLeavesOutTheLoginWhileThePlayerIsLoggedIn) {
    EXPECT_EQ(WatchBar(), "invite code login ");
    BXPluginSocial::Login();
    RunFor(15);
    // The 45 seconds of the first watch bring the bar back to "invite", and the 15 after the login
    // to "code". With the login left out, the two remaining contents alternate from there.
    EXPECT_EQ(WatchBar(), "code invite code ");
}

TEST_F(SocialAccount, TheFirstLoginIsRewardedOnce) {
    const auto shown = [] { return Active({"gift", "plain", "panel reward"}); };
    RunFor(30); // until the bar shows the login
    EXPECT_EQ(shown(), "gift panel reward ");
    // The prize template holds an icon for each kind of reward, and just the one for this reward
    // may be active.
    EXPECT_EQ(Active({"goldRings", "korrinRings", "experience", "membership"}), "korrinRings ");

    // Opened without logging in, so the bar keeps its login content and its change from "gift" to
    // "plain" can be seen.
    DialogSystem::Instance()->ShowPage(DialogPageIdentifier::facebook_login_confirm);
    WaitForPages();
    TapAndWait("close");
    // The bar changes at once, while the panel keeps its reward a little longer and has hidden it
    // 1.6 seconds later.
    EXPECT_EQ(shown(), "plain panel reward ");
    RunFor(1.6);
    EXPECT_EQ(shown(), "plain ");

    // Calls the award directly on a new object, so the profile, not the state of one dialog, has
    // to prevent a second box.
    DialogFacebookLoginConfirm().AwardFacebookLogin(); // the second tap of a quick player
    const auto boxes = [] {
        return std::ranges::count(PlayerState::Instance()->LocalInboxItems, "FacebookBox",
                                  &InboxManager::InboxItem::ProductId);
    };
    EXPECT_EQ(boxes(), 1);
    // The box and the flag must both survive. A flag lost without the box would let the player
    // collect the reward again.
    RestartAfterKill();
    EXPECT_EQ(boxes(), 1);
    EXPECT_TRUE(PlayerState::Instance()->FacebookLoginRewarded);
}

} // namespace
