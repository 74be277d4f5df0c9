#include "content/abilities/TurboCharger.h"
#include "core/time/PQTime.h"
#include "profile/PlayerStateWriter.h"
#include "profile/daily/DailyLoginBonusManager.h"
#include "profile/prizes/SpriteDropManager.h"
#include "server/ServerDispatchEvents.h"
#include "server/ServerDispatchMessages.h"
#include "store/events/Event.h"
#include "store/events/EventsController.h"
#include "store/tickets/TicketManager.h"
#include "store/vip/VipManager.h"
#include "tests/GameTest.h"

// Whatever lasts or returns after a time must not depend on the device's clock.
namespace Zephrun {
namespace {

using namespace std::chrono_literals;
using std::chrono::days;

// A game whose device shows another time than the server.
class WrongClock : public GameDriver {
public:
    explicit WrongClock(TimeSpan error) : m_error(error) {
        OfferDailyBonus();
        SetSetting("gameServer.host", "none");
        Time::SetWallClock(Time::UtcNow() + error);
        Start();
    }

    void CorrectDevice() { Time::SetWallClock(Time::UtcNow() - std::exchange(m_error, {})); }
    void ContactServer() {
        PQTime::UpdateTimeFromTrustedSource((Time::UtcNow() - m_error).ToUnixMilliseconds(), true);
        RunFrame();
    }
    // As in a payment's panel.
    void Pause() {
        SetHidden(true);
        RunFrame();
        SetHidden(false);
        RunFrame();
    }
    void Obtain() {
        PlayerStateWriter writer("Test");
        VipManager::PurchaseVipMode(7 * 24, writer);
        writer.PlayerState.SetTurboCharger(PQTime::GetCurrentTime(), 3);
        SpriteDropManager::Instance()->SetupNewSpriteDrop(writer);
        writer.PlayerState.SetTickets(0);
        writer.Dispose();
        m_obtained = Time::Uptime();
    }
    // Lets time pass until this long after Obtain().
    void GoTo(TimeSpan time) {
        PassTime(m_obtained + time - Time::Uptime());
        RunFrame();
    }
    static int32_t Tickets() { return PlayerState::Instance()->Tickets; }

private:
    TimeSpan m_error; // of the device's clock
    TimeSpan m_obtained{};
};

TEST(WrongClock, ChangesNoDuration) {
    const struct {
        TimeSpan Error;
        bool IsKnownBefore; // the server has answered before the player obtains something
        bool IsCorrected;   // the player then corrects the device's clock
    } cases[]{{days(8), false, false},
              {-days(8), false, true},
              {days(1), true, false},
              {days(3653), true, true},
              {-days(3653), false, false}};
    for (const auto& item : cases) {
        SCOPED_TRACE(item.Error.count());
        WrongClock game(item.Error);
        if (item.IsKnownBefore) game.ContactServer();
        game.Obtain();
        game.Pause();
        if (item.IsCorrected) game.CorrectDevice();
        game.GoTo(3min);
        EXPECT_FALSE(SpriteDropManager::Instance()->IsSpriteDropReady());
        game.Restart();
        game.ContactServer();
        EXPECT_FALSE(SpriteDropManager::Instance()->IsSpriteDropReady());
        game.GoTo(5min);
        EXPECT_TRUE(SpriteDropManager::Instance()->IsSpriteDropReady());
        game.GoTo(59min);
        EXPECT_TRUE(TurboCharger::HasTurboChargeAdditionalMultiplier());
        EXPECT_EQ(game.Tickets(), 59 / 7);
        game.GoTo(61min);
        EXPECT_FALSE(TurboCharger::HasTurboChargeAdditionalMultiplier());
        game.GoTo(7 * 24h - 1min);
        EXPECT_TRUE(VipManager::IsVip());
        game.GoTo(7 * 24h + 1min);
        EXPECT_FALSE(VipManager::IsVip());
    }
}

TEST(WrongClock, BringsTheDailyBonusOnceADay) {
    for (const TimeSpan error : {days(1), -days(1)}) {
        SCOPED_TRACE(error.count());
        WrongClock game(error);
        for (int day = 0; day < 2; ++day) {
            game.ContactServer();
            game.Pause();
            DailyLoginBonusManager& bonus = *DailyLoginBonusManager::Instance();
            bonus.ClaimBonuses();
            EXPECT_EQ(PlayerState::Instance()->LastClaimedDay, day + 1);
            game.PassTime(6h); // the first claim was at noon
            game.Restart();
            game.ContactServer();
            DailyLoginBonusManager::Instance()->ClaimBonuses();
            EXPECT_EQ(PlayerState::Instance()->LastClaimedDay, day + 1);
            game.PassTime(18h);
            game.Restart();
        }
    }
}

TEST(WrongClock, CountsTheNightAfterAnEveningWithoutTheServer) {
    for (const TimeSpan offBefore : {TimeSpan(1min), TimeSpan(days(10))}) {
        SCOPED_TRACE(offBefore.count());
        WrongClock game({});
        const auto claimBonus = [] {
            DailyLoginBonusManager::Instance()->ClaimBonuses();
            return PlayerState::Instance()->LastClaimedDay;
        };
        game.ContactServer();
        EXPECT_EQ(claimBonus(), 1);
        game.Reboot(offBefore);
        game.PassTime(30h);
        game.Restart();
        EXPECT_EQ(claimBonus(), 2);
        game.Obtain();
        game.GoTo(10min);
        game.Reboot(12h);
        game.Restart();
        game.ContactServer();
        EXPECT_EQ(claimBonus(), 3);
        EXPECT_EQ(game.Tickets(), TicketManager::Instance()->MaxPlayerTickets());
        EXPECT_TRUE(SpriteDropManager::Instance()->IsSpriteDropReady());
        // The clock cannot know for how long the machine was off before the evening.
        game.PassTime(7 * 24h - 12min);
        EXPECT_TRUE(VipManager::IsVip());
        game.PassTime(12min);
        EXPECT_FALSE(VipManager::IsVip());
    }
}

// By then, the tickets have already been refilled by the clock that did not know of the night.
TEST(WrongClock, CountsTheNightAfterAMorningWithoutTheServer) {
    WrongClock game({});
    game.ContactServer();
    game.Obtain();
    game.Reboot(8h);
    game.PassTime(10min);
    game.RunFrame();
    EXPECT_EQ(game.Tickets(), 1);
    game.ContactServer();
    EXPECT_EQ(game.Tickets(), TicketManager::Instance()->MaxPlayerTickets());
}

TEST(WrongClock, CountsTheTimeBeforeARebootIfItWasAhead) {
    WrongClock game(days(8));
    game.Obtain();
    game.GoTo(3min);
    EXPECT_FALSE(SpriteDropManager::Instance()->IsSpriteDropReady());
    game.Reboot(2min);
    game.ContactServer();
    EXPECT_TRUE(SpriteDropManager::Instance()->IsSpriteDropReady());
}

// The server's clock can be set back, and its answers take different times to arrive.
TEST(WrongClock, StartsEverythingAtOnceWhenTheServerSetsItBack) {
    for (const TimeSpan back : {TimeSpan(4s), TimeSpan(10min), TimeSpan(days(2))}) {
        SCOPED_TRACE(back.count());
        WrongClock game({});
        game.ContactServer();
        game.Obtain();
        PQTime::UpdateTimeFromTrustedSource((Time::UtcNow() - back).ToUnixMilliseconds(), true);
        EXPECT_TRUE(VipManager::IsVip());
        game.GoTo(5min);
        EXPECT_TRUE(SpriteDropManager::Instance()->IsSpriteDropReady());
        game.GoTo(8min);
        EXPECT_EQ(game.Tickets(), 1);
        game.GoTo(7 * 24h - 1min);
        EXPECT_TRUE(VipManager::IsVip());
        game.GoTo(7 * 24h + 1min);
        EXPECT_FALSE(VipManager::IsVip());
    }
}

// The clock cannot know for how long the machine was off, so the first membership seems to last.
TEST(WrongClock, LeavesAnExtendedMembershipItsFullTime) {
    GameDriver game;
    game.Start();
    const auto buy = [](int32_t hours) {
        PlayerStateWriter writer("Test");
        VipManager::PurchaseVipMode(hours, writer);
        writer.Dispose();
    };
    buy(24);
    game.SetSetting("gameServer.host", "none");
    game.Reboot(days(10));
    ASSERT_TRUE(VipManager::IsVip());
    buy(7 * 24);
    PQTime::UpdateTimeFromTrustedSource(Time::UtcNow().ToUnixMilliseconds(), true);
    game.PassTime(7 * 24h - 1min);
    EXPECT_TRUE(VipManager::IsVip());
    game.PassTime(24h + 2min);
    EXPECT_FALSE(VipManager::IsVip());
}

// The machine's clock was ahead when the game's own server took its time. The network then set the machine's
// clock right, and StandInServerTest checks that the server follows. This checks what the game makes of it.
TEST(WrongClock, LetsTheCalendarGoOnAfterAStartThatWasYearsAhead) {
    constexpr TimeSpan ahead = days(730);
    for (const bool reboots : {false, true}) {
        SCOPED_TRACE(reboots);
        GameDriver game;
        game.OfferDailyBonus();
        game.OfferEvents();
        game.PassTime(ahead);
        game.Start();
        const auto claimBonus = [] {
            DailyLoginBonusManager::Instance()->ClaimBonuses();
            return PlayerState::Instance()->LastClaimedDay;
        };
        // Enters the event of the day, and reaches a prize.
        const auto playEvent = [&] {
            const auto today = [] {
                for (const std::shared_ptr<Event>& event : EventsController::GetVisibleEvents())
                    if (event->EventClassification() == EventDefinition::Classification::Daily &&
                        event->HasStarted() && !event->HasExpired())
                        return event->EventId();
                return 0;
            };
            game.RunUntil([&] { return today() > 0; });
            EXPECT_FALSE(EventsController::HasEnteredEvent(today()));
            ServerDispatchEvents::Instance()->EnterEvent(today());
            game.RunFor(1);
            PlayerStateWriter writer("Test");
            writer.AttachEventScoreData({.m_eventId = today(), .m_score = 1000});
            writer.PlayerState.SetTickets(0);
            SpriteDropManager::Instance()->SetupNewSpriteDrop(writer);
            writer.Dispose();
            game.RunUntil([&] {
                const auto* letters = ServerDispatchMessages::Messages();
                return letters && std::ranges::count(*letters, today(),
                                                     &ServerDispatchMessages::MessageEntry::EventId) > 0;
            });
        };
        playEvent();
        EXPECT_EQ(claimBonus(), 1);

        if (reboots) {
            game.Reboot(-ahead);
        } else {
            game.PassTime(-ahead);
            Time::SetUptime(Time::Uptime() + ahead);
            game.Restart();
        }
        game.RunUntil(PQTime::IsTrustedTime);
        EXPECT_LT(PQTime::Now() - Time::UtcNow(), TimeSpan(1min));
        playEvent();
        EXPECT_EQ(claimBonus(), 1) << "once a day";
        game.PassTime(8min);
        game.RunFrame();
        EXPECT_EQ(PlayerState::Instance()->Tickets, 1);
        EXPECT_TRUE(SpriteDropManager::Instance()->IsSpriteDropReady());
        game.PassTime(days(1));
        game.Restart();
        game.RunUntil(PQTime::IsTrustedTime);
        EXPECT_EQ(claimBonus(), 2);
    }
}

TEST(WrongClock, EndsNoEventBeforeTheServerDoes) {
    for (const TimeSpan error : {days(8), -days(8)}) {
        SCOPED_TRACE(error.count());
        GameDriver game;
        game.OfferEvents();
        Time::SetWallClock(Time::UtcNow() + error);
        game.Start();
        game.RunUntil([] { return EventsController::GetNumEvents() > 0; });
        const auto expectOpenEvents = [&] {
            game.RunFor(0.1);
            bool hasStarted = false;
            for (int32_t i = 0; i < EventsController::GetNumEvents(); ++i) {
                const Event& event = *EventsController::GetEvent(i);
                hasStarted |= event.HasStarted();
                EXPECT_FALSE(event.HasExpired() || event.HasFinished()) << event.Title();
            }
            EXPECT_TRUE(hasStarted);
        };
        game.SetHidden(true);
        game.RunFrame();
        game.SetHidden(false);
        expectOpenEvents();
        game.SetSetting("gameServer.host", "none");
        game.Restart();
        expectOpenEvents();
    }
}

} // namespace
} // namespace Zephrun
