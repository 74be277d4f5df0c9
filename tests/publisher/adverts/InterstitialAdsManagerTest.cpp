#include "publisher/adverts/InterstitialAdsManager.h"

#include "platform/text/Format.h"
#include "platform/window/SystemDialogs.h"
#include "profile/PlayerStateWriter.h"
#include "profile/PlayerStats.h"
#include "publisher/adverts/MarovoADInterstitialLogic.h"
#include "publisher/session/MarovoSDKUtil.h"
#include "shell/flow/PauseSystem.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "store/Vendor.h"
#include "tests/BlockedSave.h"
#include "tests/GameTest.h"
#include "ui/dialogs/DialogGeneralInformationHelper.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/stacks/MenuSystem.h"

namespace {

using namespace Zephrun;
using platform::SystemDialogs;

class InterstitialAdsManagerTest : public GameTest {
protected:
    // Plays a short run, and returns whether an advert came before its results.
    bool EndsWithAnAdvert() {
        StartRun();
        PauseSystem::Instance()->RequestQuit();
        bool hasAdvert = false;
        RunUntil([&] {
            hasAdvert |= SystemDialogs::Get().Current() != nullptr;
            return MenuSystem::Instance()->CurrentPageID() == MenuPageIdentifier::results;
        });
        WaitForPages();
        return hasAdvert;
    }
    void WaitMinutes(int minutes) {
        SetFrameRate(1);
        RunFor(minutes * 60);
        SetFrameRate(60);
    }
    static bool IsAdvertReady() { return MarovoADInterstitialLogic::Instance().IsADReady(); }
};

TEST_F(InterstitialAdsManagerTest, AdvertsComeFromTheSecondSessionOnAndTenMinutesApart) {
    Start();
    MarovoSDKUtil::Instance().SetGameTime(200);
    WaitMinutes(11);
    EXPECT_FALSE(EndsWithAnAdvert()) << "the first session has none";

    Restart();
    for (int advert = 0; advert < 2; ++advert) {
        WaitMinutes(9);
        EXPECT_FALSE(EndsWithAnAdvert());
        WaitMinutes(1);
        EXPECT_TRUE(EndsWithAnAdvert());
    }
    EXPECT_EQ(PlayerStats::GetStat(PlayerStats::Stat::NumberOfRuns_Session), 4)
        << "an advert ends no session";
}

TEST_F(InterstitialAdsManagerTest, APlayerWhoHasPaidSeesNoAdvertsAfterRuns) {
    SetSetting("publisher.payment", "yes");
    Start();
    MarovoSDKUtil::Instance().SetGameTime(200);
    Restart();
    WaitMinutes(11);
    EXPECT_TRUE(EndsWithAnAdvert());

    Vendor::AttemptPurchase(Vendor::ProductNames::VIPModePaidProductName, 0, true, nullptr);
    WaitMinutes(11);
    while (!DialogSystem::Instance()->Empty()) BackAndWait();
    EXPECT_TRUE(IsAdvertReady());
    EXPECT_FALSE(EndsWithAnAdvert());

    SetSetting("gameServer.host", "none"); // so that only the profile knows it after the restart
    Restart();
    WaitMinutes(11);
    EXPECT_TRUE(IsAdvertReady());
    EXPECT_FALSE(EndsWithAnAdvert());
}

TEST_F(InterstitialAdsManagerTest, ThePlayerReadsOnceThatTheGameCannotSave) {
    Start();
    TapAndWait("start");
    // On three visits of the landing page after a save.
    const auto visit = [&](bool isReported) {
        PQPropertyStore::Save();
        for (int visits = 0; visits < 3; ++visits) {
            TapAndWait("store");
            BackAndWait();
            EXPECT_EQ(!DialogSystem::Instance()->Empty(), isReported && visits == 0) << ScreenText();
            if (DialogSystem::Instance()->Empty()) continue;
            EXPECT_TRUE(Shows("进度存不下来")) << ScreenText();
            TapAndWait("confirm");
        }
    };
    for (int failures = 0; failures < 2; ++failures) {
        {
            const BlockedSave fullDisk;
            visit(true);
            EXPECT_FALSE(TakeErrors().empty());
        }
        visit(false);
    }
}

TEST_F(InterstitialAdsManagerTest, AnotherMessageDoesNotHideThatTheGameCannotSave) {
    Start();
    TapAndWait("start");
    TapAndWait("store");
    const BlockedSave fullDisk;
    PQPropertyStore::Save();
    EXPECT_FALSE(TakeErrors().empty());
    Back();
    DialogGeneralInformationHelper::ShowMessage({}, LanguageStringIdentifier::NO_INTERNET_BODY,
                                                /*enqueue*/ true);
    WaitForPages();
    TapAndWait("confirm");
    EXPECT_TRUE(Shows("进度存不下来")) << ScreenText();
}

TEST_F(InterstitialAdsManagerTest, TheGameGoesOnWithoutAdverts) {
    SetSetting("publisher.advert", "none");
    Start();
    Restart();
    MarovoSDKUtil::Instance().SetGameTime(1000);
    RunFor(65);
    EXPECT_FALSE(EndsWithAnAdvert());
}

// A player who knows the whole game comes back twice a day, and plays and looks around.
TEST_F(InterstitialAdsManagerTest, TheLandingPageDoesNotBuryAReturningPlayerInDialogs) {
    OfferDailyBonus();
    SetSetting("publisher.advert", "yes");
    Start();
    PlayerStateWriter writer("The tutorial");
    writer.PlayerState.SetCompletedFTUEPhases(-1);
    writer.Dispose();

    int visits = 0;
    int inARow = 0;
    std::string dialogs;
    for (int session = 0; session < 10; ++session) {
        PassTime(std::chrono::hours(12));
        Restart();
        for (int visit = 0; visit < 4; ++visit, ++visits) {
            TapAndWait(visit == 0 ? "start" : "achievements");
            if (visit > 0) BackAndWait();
            RunFor(1);
            PlayerStats::IncreaseStatBy(PlayerStats::GenericStat::NumberOfRuns, 2);
            if (DialogSystem::Instance()->Empty()) {
                inARow = 0;
                continue;
            }
            dialogs +=
                Format("{0}.{1} {2}|", session, visit, DialogSystem::Instance()->CurrentPage()->Identifier());
            EXPECT_LE(++inARow, 2) << dialogs;
            BackAndWait();
            RunFor(1);
            ASSERT_TRUE(DialogSystem::Instance()->Empty()) << "one visit, one dialog: " << dialogs;
        }
    }
    EXPECT_LE(std::ranges::count(dialogs, '|'), visits / 2) << dialogs;
}

} // namespace
