/*
 * Checks when the daily login bonus is offered, what it pays and how its calendar advances. The
 * manager compares the date of the last claim in the profile with the current date, and puts
 * prizes into the local inbox. Tests control the time by acting as the server, and reload the
 * profile to make the manager decide again. Claiming and offering are separate steps: showing the
 * screen pays nothing, and ClaimBonuses works without the screen.
 */
#include "profile/daily/DailyLoginBonusManager.h"

#include "core/events/PQEventDispatch.h"
#include "platform/text/Format.h"
#include "profile/PlayerStateManager.h"
#include "profile/PlayerStateWriter.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "tests/GameTest.h"
#include "ui/stacks/DialogSystem.h"

namespace {

using namespace Zephrun;
using namespace std::chrono_literals;

class DailyLoginBonusTest : public GameTest {
protected:
    DailyLoginBonusTest() {
        OfferDailyBonus();
        SetSetting("gameServer.host", "none"); // the tests set the server's time themselves
    }

    static DailyLoginBonusManager& Bonus() { return *DailyLoginBonusManager::Instance(); }
    static const PlayerState& Profile() { return *PlayerState::Instance(); }

    // Sets the game's clock as a response from the server does.
    void ContactServer(DateTime now) {
        // The frame afterwards lets the game react to the new time before the test goes on.
        PQTime::UpdateTimeFromTrustedSource(now.ToUnixMilliseconds(), true);
        RunFrame();
    }
    // Starts the game, or quits and starts it again, at this time.
    void StartAt(DateTime now) {
        PassTime(now - Time::UtcNow());
        // Without a live profile the game has not been started yet. The clock is moved before the
        // start, and the server is contacted only once the game runs.
        PlayerState::Instance() ? Restart() : Start();
        ContactServer(now);
    }
    // Noon is the default, far from the change of date at midnight.
    static DateTime At(int day, TimeSpan time = 12h) {
        return DateTime(std::chrono::year(2027) / 3 / day, time, DateTime::Kind::Utc);
    }
    // Checks that the answer matches the page that is really open, then closes all pages so that
    // the next call starts from the same state. It does not claim anything.
    bool IsOffered() {
        const bool isOffered = Bonus().TryShowDailyLoginBonusScreen();
        WaitForPages();
        EXPECT_EQ(DialogSystem::Instance()->IsPageOpen(DialogPageIdentifier::daily_login_bonus), isOffered);
        DialogSystem::Instance()->CloseAllPages();
        WaitForPages();
        return isOffered;
    }
    // Lists only the daily prizes, told apart by their title, each as its product and amount.
    static std::vector<std::string> Inbox() {
        std::vector<std::string> prizes;
        for (const InboxManager::InboxItem& item : Profile().LocalInboxItems) {
            if (item.TitleId == static_cast<int32_t>(LanguageStringIdentifier::INBOX_DAILY_PRIZE))
                prizes.push_back(Format("{0} {1}", item.ProductId, item.RewardInteger));
        }
        return prizes;
    }
    static void SetLastClaim(int32_t day, const PQTime::PQDateTime& time) {
        PlayerStateWriter writer("Last claim");
        writer.PlayerState.SetLastClaimDetails(day, time);
        writer.Dispose();
    }
    // Announces the unchanged live profile as if it had just been loaded, which makes the manager
    // judge the last claim again.
    static void LoadProfileAgain() {
        PQEventDispatch::GenerateEvent(EventNames::PlayerStateLoadComplete, Profile());
    }
};

TEST_F(DailyLoginBonusTest, EachDayPaysOnceAndTheCalendarRepeats) {
    Start();
    EXPECT_FALSE(IsOffered()) << "the time is not known yet";
    Bonus().ClaimBonuses();
    EXPECT_TRUE(Inbox().empty());

    // Eight claims bring nine prizes: the seventh day pays two gold boxes, and the eighth claim
    // starts again with the first day.
    const std::vector<std::string> week{"GoldRing 200", "SilverBox 1", "GoldRing 600",
                                        "KorrinRing 3", "SpriteBox 1", "GoldRing 1500",
                                        "GoldBox 1",    "GoldBox 1",   "GoldRing 200"};
    for (int day = 0; day < 8; ++day) {
        SCOPED_TRACE(day);
        // The dates are 3, 5, 7 and so on up to 17 March, so a day is missed between any two
        // claims.
        ContactServer(At(3 + 2 * day)); // a missed day changes nothing
        LoadProfileAgain();
        EXPECT_TRUE(IsOffered());
        Bonus().ClaimBonuses();
        // A second claim on the same date must pay nothing, or the inbox would hold more than the
        // list above.
        Bonus().ClaimBonuses();
        EXPECT_FALSE(IsOffered());
        // The seventh claim stores 0, the same value as before the first one, so the calendar
        // begins again.
        EXPECT_EQ(Profile().LastClaimedDay, (day + 1) % 7);
    }
    EXPECT_EQ(Inbox(), week);
}

TEST_F(DailyLoginBonusTest, TheDayChangesAtMidnightUtc) {
    StartAt(At(3, 23h + 30min));
    Bonus().ClaimBonuses();
    StartAt(At(3, 23h + 59min));
    EXPECT_FALSE(IsOffered());
    // Only 40 minutes have passed since the claim, but the date is new. The date decides, not a
    // span of 24 hours.
    StartAt(At(4, 10min));
    EXPECT_TRUE(IsOffered());
}

// Downloads load the profile again while the game runs.
TEST_F(DailyLoginBonusTest, AProfileThatLoadsAgainDoesNotPayTwice) {
    StartAt(At(3, 23h + 59min));
    // The session began on the 3rd and the claim falls on the 4th. The claim must be stored with
    // its own time; with the start of the session, the reload would offer the bonus again.
    ContactServer(At(4, 1min));
    Bonus().ClaimBonuses();
    LoadProfileAgain();
    EXPECT_FALSE(IsOffered()) << "claimed after midnight, in a session that began before";
    Bonus().ClaimBonuses();
    EXPECT_EQ(Inbox().size(), 1u);
}

TEST_F(DailyLoginBonusTest, AKilledGameKeepsTheClaimAndItsPrize) {
    StartAt(At(3));
    Bonus().ClaimBonuses();
    // The game gets no orderly end here, so the claim and its prize must already have been saved
    // together.
    RestartAfterKill();
    ContactServer(At(3));
    EXPECT_FALSE(IsOffered());
    EXPECT_EQ(Inbox().size(), 1u);
    EXPECT_EQ(PlayerStateManager::Instance()->PlayerStateDataTransactions().back().m_transactionName,
              "DailyLoginBonusClaimBonus");
}

TEST_F(DailyLoginBonusTest, OneTrustedDateIsEnoughAndWithoutOneTheServerIsAsked) {
    Start();
    // The flag marks the stored date as trusted. With it the bonus is offered without a response
    // from the server, whereas the untrusted date below is followed by one.
    SetLastClaim(2, {At(2), true});
    LoadProfileAgain();
    EXPECT_TRUE(IsOffered());

    SetLastClaim(2, {At(2), false});
    LoadProfileAgain();
    ContactServer(At(3));
    EXPECT_TRUE(IsOffered());
}

TEST_F(DailyLoginBonusTest, TheCalendarKnowsWhatIsClaimedWaitingAndLocked) {
    StartAt(At(3));
    // Writes one digit for each of the seven days: 0 is claimed, 1 is waiting and 2 is locked.
    const auto statuses = [](int32_t lastClaimedDay) {
        SetLastClaim(lastClaimedDay, {});
        std::string text;
        for (int32_t day = 1; day <= 7; ++day)
            text += ToText(static_cast<int32_t>(Bonus().GetClaimStatus(day)));
        return text;
    };
    EXPECT_EQ(statuses(0), "1222222");
    EXPECT_EQ(statuses(2), "0012222");
    EXPECT_EQ(statuses(6), "0000001");
    // With all seven days claimed none is waiting, so the claim below pays nothing and only sets
    // the day back to 0.
    EXPECT_EQ(statuses(7), "0000000") << "an update has shortened the calendar";
    Bonus().ClaimBonuses();
    EXPECT_TRUE(Inbox().empty());
    EXPECT_EQ(Profile().LastClaimedDay, 0);

    // The last total is 2 because the seventh day has two prizes of one box each. Days count from
    // 1, so 0 and 8 are out of range and give empty lists.
    EXPECT_EQ(Bonus().GetDailyPrizeTotals(), (std::vector<int32_t>{200, 1, 600, 3, 1, 1500, 2}));
    EXPECT_EQ(Bonus().GetRewardProductIdsForDay(4), std::vector<std::string>{"KorrinRing"});
    EXPECT_TRUE(Bonus().GetRewardProductIdsForDay(0).empty());
    EXPECT_TRUE(Bonus().GetRewardProductIdsForDay(8).empty());
}

TEST_F(DailyLoginBonusTest, OnlyNamedDaysWithPrizesAreInTheCalendar) {
    // The number after the underscore sets the order, so Early_3 comes before Late_12 although it
    // stands later in the data. Names without a number and days without a reward are left out.
    ReplaceData("scenes/s_daily_login_bonuses.xml", R"(<scene><object name="bonuses"><DailyLoginBonusManager/>
        <object name="Late_12"><DailyLoginBonus/><Reward m_productId="GoldRing" m_integer="12"/></object>
        <object name="Early_3"><DailyLoginBonus/><Reward m_productId="GoldRing" m_integer="3"/></object>
        <object name="Nameless"><DailyLoginBonus/><Reward m_productId="GoldRing" m_integer="1"/></object>
        <object name="Open_"><DailyLoginBonus/><Reward m_productId="GoldRing" m_integer="1"/></object>
        <object name="Day_x"><DailyLoginBonus/><Reward m_productId="GoldRing" m_integer="1"/></object>
        <object name="Poor_1"><DailyLoginBonus/></object></object></scene>)");
    Start();
    EXPECT_EQ(Bonus().GetDailyPrizeTotals(), (std::vector<int32_t>{3, 12}));
    // Only the name with text in place of its number is reported; the other unusable entries are
    // skipped silently.
    EXPECT_EQ(TakeErrors().size(), 1u) << "Day_x";
}

} // namespace
