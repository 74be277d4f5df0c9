/*
 * Tests what happens between reading a profile and announcing it as loaded: creation, migration
 * from older formats, conversion of an exact age, and limits on damaged numbers. One component
 * records the load events in order. Another writes a prepared profile into the save, so that the
 * next load meets it like any stored one. Profiles also arrive as downloads, which go through the
 * same conversions and limits. The recorder has to start before the first load, or it hears
 * nothing.
 */
#include "platform/text/Format.h"
#include "server/codec/PQNetJSONSerializer.h"
#include "tests/profile/ProfileTest.h"

namespace {

using namespace Zephrun;
using Texts = std::vector<std::string>;

// Records the events that are raised while a profile loads.
class LoadEventRecorder : public Component {
    REFLECTED
public:
    Texts m_heard;

protected:
    // Registration happens at the component's start, which is why the fixture runs a frame before
    // a test loads a profile.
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
        // A change made in this handler becomes part of the creation transaction, where the test
        // for new players looks for the 3 tickets.
        writer.PlayerState.SetTickets(3);
    }
    void Event_PlayerStateMigrated(PlayerStateWriter&, const PlayerState& state, int32_t newVersion) {
        // The state still has its old version when the event is raised, so a step is recorded as
        // "7 to 8".
        m_heard.push_back(Format("{0} to {1}", state.ProfileAPIVersion, newVersion));
    }
    void Event_PlayersAgeRangeSet(PlayerStateWriter&) { m_heard.push_back("age"); }
    void Event_PlayerStatePreLoadCompleteCheck(const PlayerState&) { m_heard.push_back("check"); }
    void Event_PlayerStateLoadComplete(const PlayerState&) { m_heard.push_back("complete"); }
};
DESCRIBE(LoadEventRecorder, Component, Event_PlayerStateCreated, Event_PlayerStateMigrated,
         Event_PlayersAgeRangeSet, Event_PlayerStatePreLoadCompleteCheck, Event_PlayerStateLoadComplete)

// Simulates an older game version: overwrites the manager's profile in the save with its own.
class OldVersionSaver : public Component {
    REFLECTED
public:
    PlayerStateDictionary m_profile;

private:
    void Event_OnPropertyStoreSave(PQPropertyList& list) {
        const PlayerStateDataPairArray pairs = PlayerStateDictionary::ToPlayerStateDataDictionary(m_profile);
        list.AddProperty("PSM_BasePlayerState", PQNetJSONSerializer::Encode(pairs.toObject()));
        // A count of 0 makes the base above the whole profile, whatever transactions the manager
        // has just saved.
        list.AddProperty("PSM_TransactionCount", 0);
    }
};
DESCRIBE(OldVersionSaver, Component, Event_OnPropertyStoreSave)

class ProfileLoading : public ProfileTest {
protected:
    ProfileLoading() { RunFrames(1); }

    // Puts this profile into the save and loads it. The order matters: the helper must be
    // registered before the save and destroyed before the load, or it would overwrite later saves
    // as well. The events are cleared last, so that a test sees those of this load alone.
    void LoadSaveWith(Dictionary profile) {
        OldVersionSaver& game = Object::Make("older game").Add<OldVersionSaver>();
        game.m_profile = std::move(profile);
        PQEventDispatch::RegisterInterest(EventNames::OnPropertyStoreSave, &game,
                                          PQEventDispatch::Priority::Lowest);
        PQPropertyStore::Save();
        Object::DestroyNow(&game.Owner());
        m_recorder.m_heard.clear();
        Load();
    }

    LoadEventRecorder& m_recorder = Object::Make("announcements").Add<LoadEventRecorder>();
};

TEST_F(ProfileLoading, NewPlayerGetsAProfile) {
    const DateTime now(std::chrono::year(2024) / 5 / 17);
    Time::SetWallClock(now);
    Time::SetUptime(std::chrono::hours(1));
    Load();
    EXPECT_EQ(m_recorder.m_heard, (Texts{"created", "check", "complete"}));
    EXPECT_EQ(Live().ProfileAPIVersion, 8);
    EXPECT_EQ(Live().ProfileDevelopmentVersion, 1);
    EXPECT_EQ(Live().FirstPlayedDate, now);

    EXPECT_EQ(Pending(), Texts{"StateCreationTransactionName"});
    // The creation alone does not count as pending, although it is in the queue.
    EXPECT_FALSE(m_manager.HasTransactionsPending());
    // A new profile starts from nothing, so the additions of its first transaction must already
    // make up the complete profile.
    const Dictionary created =
        Dictionary::FromPlayerStateDataDictionary(m_manager.PlayerStateDataTransactions()[0].m_additions);
    EXPECT_EQ(created, Flat());
    EXPECT_EQ(created.ExtractData("Tickets"), "3");
    EXPECT_EQ(created.ExtractData("Stats.Item[NumberOfRuns_TotalProfile]"), "0");
}

TEST_F(ProfileLoading, EveryOlderFormatIsMigratedStepByStep) {
    for (int version = 1; version <= 9; ++version) {
        SCOPED_TRACE(version);
        LoadSaveWith(DictionaryOf({{"ProfileAPIVersion", std::to_string(version)},
                                   {"ProfileDevelopmentVersion", "1"},
                                   {"KorrinRingsPurchased", "10"},
                                   {"KorrinRingsFree", "5"},
                                   {"FTUEState.Item[FTUE_Final]", "1"}}));
        Texts expected;
        // Each step raises the version by one and commits its own transaction. Version 6 gives "6
        // to 7" and "7 to 8"; versions 8 and 9 give none.
        for (int step = version; step < 8; ++step) expected.push_back(Format("{0} to {1}", step, step + 1));
        EXPECT_EQ(Pending(), Texts(expected.size(), "StateMigrationTransactionName"));
        expected.insert(expected.end(), {"check", "complete"});
        EXPECT_EQ(m_recorder.m_heard, expected);

        const bool isOld = version < 8;
        EXPECT_TRUE(Live().FTUEState.contains("FTUE_Final")) << "every step can read what is obsolete";
        EXPECT_TRUE(Live().Stats.empty()) << "no step records statistics";
        // Migration commits the result, so the manager's dictionary matches the live profile.
        // Versions 8 and 9 load without a commit, and the two differ until the next one.
        EXPECT_EQ(m_manager.CurrentDictionary() == Flat(), isOld);

        // The next start must not migrate the profile again.
        PlayerStateWriter("next commit").Dispose();
        Load();
        EXPECT_EQ(Live().ProfileAPIVersion, isOld ? 8 : version);
        // The amounts are converted once, 10 purchased to 80 and 5 free to 30. Version 7 takes a
        // single step and ends with the same amounts as version 1, so the conversion belongs to
        // the step to 8. A second migration after this load would change them again.
        EXPECT_EQ(Live().KorrinRingsPurchased, isOld ? 80 : 10);
        EXPECT_EQ(Live().KorrinRingsFree, isOld ? 30 : 5);
        EXPECT_EQ(Live().ShowStorePricesMigrationDialog, isOld);
    }
}

TEST_F(ProfileLoading, ExactAgeIsConvertedToARange) {
    const auto submit = [&](std::string_view age, std::string_view range) {
        m_recorder.m_heard.clear();
        m_manager.OnDownloadedNewState(DictionaryOf({{"ProfileAPIVersion", "8"},
                                                     {"ProfileDevelopmentVersion", "1"},
                                                     {"Stats.Item[NumberOfRuns_TotalProfile]", "42"},
                                                     {"PlayersAge", age},
                                                     {"PlayersAgeRangeMin", range},
                                                     {"PlayersAgeRangeMax", range}}),
                                       1);
        // The conversion's writer also records statistics, before the load event refreshes them.
        EXPECT_EQ(Live().Stats.at("NumberOfRuns_TotalProfile"), 42);
    };
    // A range of -1 means that none is set. Age 12 then falls into the range from 7 to 12, and the
    // conversion is committed before the check and complete events.
    submit("12", "-1");
    EXPECT_EQ(Live().PlayersAgeRangeMin, 7);
    EXPECT_EQ(Live().PlayersAgeRangeMax, 12);
    EXPECT_EQ(Pending(), Texts{"setting players age range"});
    EXPECT_EQ(m_recorder.m_heard, (Texts{"age", "check", "complete"}));

    // Neither case is converted: the first already has a range, and the second has age 0. The
    // earlier conversion is no longer pending because the download replaced it.
    submit("12", "12");
    submit("0", "-1");
    EXPECT_EQ(Pending(), Texts{});

    // No range fits age 1, so the range stays unset and one error is reported.
    submit("1", "-1");
    EXPECT_EQ(Live().PlayersAgeRangeMin, -1);
    EXPECT_EQ(TakeErrors(), Texts{"We could not convert player's age 1!"});
}

TEST_F(ProfileLoading, DamagedVersionNumberLosesNoData) {
    // None of these may be taken for an old or foreign version. The first would otherwise mean two
    // billion migration steps, and the last a reset that loses the tickets.
    const std::string_view cases[][2] = {{"-2000000000", "1"}, {"eight", "1"}, {"8", "one"}};
    for (const auto& [format, generation] : cases) {
        SCOPED_TRACE(format);
        LoadSaveWith(DictionaryOf(
            {{"ProfileAPIVersion", format}, {"ProfileDevelopmentVersion", generation}, {"Tickets", "7"}}));
        // Leaves time for a reset, which would show up in the checks below.
        RunFrames(2);
        EXPECT_EQ(m_recorder.m_heard, (Texts{"check", "complete"}));
        EXPECT_EQ(Live().Tickets, 7);
        EXPECT_EQ(TakeErrors().size(), 1u);
    }
}

// Other code relies on these ranges.
TEST_F(ProfileLoading, NumbersOutsideTheirRangesAreLimited) {
    // Each row has a path, the stored text and the value expected after loading. Values inside a
    // range, such as 40 slots, pass unchanged, and those outside move to the nearest limit, such
    // as 400. Limits differ by field: the time statistic may exceed the 2000000000 that caps the
    // distance, and purchased rings may be negative.
    constexpr std::string_view cases[][3] = {
        {"NumUnlockedSpriteInventorySlots", "-2147483648", "0"},
        {"NumUnlockedSpriteInventorySlots", "40", "40"},
        {"NumUnlockedSpriteInventorySlots", "2147483647", "400"},
        {"VipDurationHours", "8760", "8760"},
        {"VipDurationHours", "2147483647", "500000"},
        {"NextInboxId", "-9223372036854775808", "0"},
        {"Stats.Item[Velko_DistanceRun_TotalProfile]", "9223372036854775807", "2000000000"},
        {"Stats.Item[TimeGameOpen_TotalProfile]", "90000000000", "90000000000"},
        {"KorrinRingsPurchased", "-5", "-5"},
        {"Rings", "2147483647", "1000000000"},
        {"GlobalMultiplier", "-3E+38", "0"},
        {"MusicVolume", "3E+38", "1"},
    };
    for (const auto& [path, stored, expected] : cases) {
        const Dictionary profile =
            DictionaryOf({{"ProfileAPIVersion", "8"}, {"ProfileDevelopmentVersion", "1"}, {path, stored}});
        m_manager.OnDownloadedNewState(profile, 1);
        EXPECT_EQ(Flat().ExtractData(path), expected) << path << " " << stored;
    }
}

} // namespace
