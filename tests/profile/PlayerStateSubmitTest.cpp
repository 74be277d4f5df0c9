#include "platform/text/Format.h"
#include "tests/profile/ProfileTest.h"

namespace {

using namespace Zephrun;
using Texts = std::vector<std::string>;

// Writes down how a profile is announced.
class Announcements : public Component {
    REFLECTED
public:
    Texts m_heard;

protected:
    void OnStart() override {
        for (const BusEventInfo& event :
             {BusEventInfo(EventNames::PlayerStateCreated), BusEventInfo(EventNames::PlayerStateMigrated),
              BusEventInfo(EventNames::PlayersAgeRangeSet),
              BusEventInfo(EventNames::PlayerStatePreLoadCompleteCheck),
              BusEventInfo(EventNames::PlayerStateLoadComplete)})
            PQEventDispatch::RegisterInterest(event, this);
    }

private:
    void Event_PlayerStateCreated(PlayerStateWriter& writer) {
        m_heard.push_back("created");
        writer.PlayerState.SetTickets(3);
    }
    void Event_PlayerStateMigrated(PlayerStateWriter&, const PlayerState& state, int32_t newVersion) {
        m_heard.push_back(Format("{0} to {1}", state.ProfileAPIVersion, newVersion));
    }
    void Event_PlayersAgeRangeSet(PlayerStateWriter&) { m_heard.push_back("age"); }
    void Event_PlayerStatePreLoadCompleteCheck(const PlayerState&) { m_heard.push_back("check"); }
    void Event_PlayerStateLoadComplete(const PlayerState&) { m_heard.push_back("complete"); }
};
DESCRIBE(Announcements, Component, Event_PlayerStateCreated, Event_PlayerStateMigrated,
         Event_PlayersAgeRangeSet, Event_PlayerStatePreLoadCompleteCheck, Event_PlayerStateLoadComplete)

class ProfileLoading : public ProfileTest {
protected:
    ProfileLoading() { RunFrames(1); }

    Announcements& m_announcements = Object::Make("announcements").Add<Announcements>();
};

TEST_F(ProfileLoading, ANewPlayerGetsAProfile) {
    const DateTime now(std::chrono::year(2024) / 5 / 17);
    Time::SetWallClock(now);
    Load();
    EXPECT_EQ(m_announcements.m_heard, (Texts{"created", "check", "complete"}));
    EXPECT_EQ(Live().ProfileAPIVersion, 8);
    EXPECT_EQ(Live().ProfileDevelopmentVersion, 1);
    EXPECT_EQ(Live().FirstPlayedDate, now);

    EXPECT_EQ(Pending(), Texts{"StateCreationTransactionName"});
    EXPECT_FALSE(m_manager.HasTransactionsPending());
    const Dictionary created =
        Dictionary::FromPlayerStateDataDictionary(m_manager.PlayerStateDataTransactions()[0].m_additions);
    EXPECT_EQ(created, Flat());
    EXPECT_EQ(created.ExtractData("Tickets"), "3");
    EXPECT_EQ(created.ExtractData("Stats.Item[NumberOfRuns_TotalProfile]"), "0");
}

TEST_F(ProfileLoading, EveryOlderFormatIsMigratedStepByStep) {
    for (int version = 1; version <= 9; ++version) {
        SCOPED_TRACE(version);
        m_announcements.m_heard.clear();
        m_manager.OnDownloadedNewState(FlatOf({{"ProfileAPIVersion", std::to_string(version)},
                                               {"ProfileDevelopmentVersion", "1"},
                                               {"KorrinRingsPurchased", "10"},
                                               {"KorrinRingsFree", "5"}}),
                                       1);
        Texts expected;
        for (int step = version; step < 8; ++step) expected.push_back(Format("{0} to {1}", step, step + 1));
        EXPECT_EQ(Pending(), Texts(expected.size(), "StateMigrationTransactionName"));
        expected.insert(expected.end(), {"check", "complete"});
        EXPECT_EQ(m_announcements.m_heard, expected);

        const bool isOld = version < 8;
        EXPECT_EQ(Live().ProfileAPIVersion, isOld ? 8 : version);
        EXPECT_EQ(Live().KorrinRingsPurchased, isOld ? 80 : 10);
        EXPECT_EQ(Live().KorrinRingsFree, isOld ? 30 : 5);
        EXPECT_EQ(Live().ShowStorePricesMigrationDialog, isOld);
    }
}

TEST_F(ProfileLoading, AnAgeBecomesARange) {
    const auto submit = [&](std::string_view age, std::string_view range) {
        m_announcements.m_heard.clear();
        m_manager.OnDownloadedNewState(FlatOf({{"ProfileAPIVersion", "8"},
                                               {"ProfileDevelopmentVersion", "1"},
                                               {"Stats.Item[NumberOfRuns_TotalProfile]", "42"},
                                               {"PlayersAge", age},
                                               {"PlayersAgeRangeMin", range},
                                               {"PlayersAgeRangeMax", range}}),
                                       1);
        // Its writer records the statistics too, before they would be read anew.
        EXPECT_EQ(Live().Stats.at("NumberOfRuns_TotalProfile"), 42);
    };
    submit("12", "-1");
    EXPECT_EQ(Live().PlayersAgeRangeMin, 7);
    EXPECT_EQ(Live().PlayersAgeRangeMax, 12);
    EXPECT_EQ(Pending(), Texts{"setting players age range"});
    EXPECT_EQ(m_announcements.m_heard, (Texts{"age", "check", "complete"}));

    submit("12", "12");
    submit("0", "-1");
    EXPECT_EQ(Pending(), Texts{});

    submit("1", "-1");
    EXPECT_EQ(Live().PlayersAgeRangeMin, -1);
    EXPECT_EQ(TakeErrors(), Texts{"We could not convert player's age 1!"});
}

TEST_F(ProfileLoading, ADamagedFormatCostsNothing) {
    EXPECT_TRUE(PlayerState::Submit(
        FlatOf({{"ProfileAPIVersion", "-2000000000"}, {"ProfileDevelopmentVersion", "1"}, {"Rings", "7"}})));
    EXPECT_EQ(Live().Rings, 7);
    EXPECT_EQ(TakeErrors().size(), 1u);
}

} // namespace
