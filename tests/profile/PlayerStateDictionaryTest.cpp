/*
 * Flattens a profile into pairs of path and text, rebuilds it from them, and applies or computes
 * differences between such sets. Flat turns literal pairs into a dictionary and Rebuild turns a
 * dictionary into a PlayerState, so a test can go either way. Whole states are compared by their
 * flattened form. Reading is lenient: a pair that cannot be used is skipped, leaves no trace in
 * the profile and does not stop the rest.
 */
#include "profile/PlayerStateDictionary.h"

#include "profile/PlayerState.h"
#include "tests/RecordTable.h"
#include "tests/platform/EngineTest.h"

namespace {

using namespace Zephrun;
using Pair = std::pair<std::string_view, std::string_view>;

// The pairs enter as additions to an empty dictionary, so the tests that use Flat depend on
// ApplyTransaction too.
PlayerStateDictionary Flat(std::initializer_list<Pair> pairs) {
    PlayerStateDataTransaction transaction;
    auto& additions = transaction.m_additions.m_playerStateData.emplace();
    for (const auto& [key, text] : pairs)
        additions.push_back({.m_k = std::string(key), .m_v = std::string(text)});
    PlayerStateDictionary dictionary;
    dictionary.ApplyTransaction(transaction);
    return dictionary;
}

// Starts from a default state, so what the dictionary does not mention keeps its default.
PlayerState Rebuild(const PlayerStateDictionary& dictionary) {
    PlayerState state;
    PlayerStateDictionary::ToPlayerState(dictionary, state);
    return state;
}
PlayerState Rebuild(std::initializer_list<Pair> pairs) { return Rebuild(Flat(pairs)); }

class FlatProfile : public EngineTest {};

TEST_F(FlatProfile, EveryValueSurvivesARoundTrip) {
    ExpectWholeTable<ObsoletePlayerState>();
    ExpectWholeTable<PlayerState>(sizeof(ObsoletePlayerState));

    PlayerState state;
    int next = 0;
    FillValue(valueType<PlayerState>, &state, next);
    const PlayerStateDictionary flat = PlayerStateDictionary::FromPlayerState(state);
    // A value lost on the way would come back as its default and change the text. Obsolete fields
    // are not written, so this comparison says nothing about them.
    EXPECT_EQ(PlayerStateDictionary::FromPlayerState(Rebuild(flat)), flat);
}

TEST_F(FlatProfile, WritesTheExpectedPathsAndValues) {
    PlayerState state;
    state.Rings = -5;
    state.GlobalMultiplier = 1e-5f;
    state.AppRated = true;
    state.CharacterStates["Velko"].UpgradableLevel = 3;
    state.SpriteInventoryState.push_back({{SpriteDefines::SpriteType::Consumable, "Owl"}, 7});
    state.LastClaimDate = {DateTime(TimeSpan(12)), true};
    state.VipSubscriptionDate = DateTime(TimeSpan(12), DateTime::Kind::Utc);
    const PlayerStateDictionary flat = PlayerStateDictionary::FromPlayerState(state);
    // Arrays have the index straight after the name, lists and maps use ".Item[...]" with a
    // position or key. Defaults are written too, such as CharacterSlots[1]. The last number is
    // 2^62 + 12: the time of 12 with the kind Utc in the bits above it.
    const Pair expected[] = {
        {"Rings", "-5"},
        {"GlobalMultiplier", "1E-05"},
        {"AppRated", "True"},
        {"CharacterSlots[1]", "0"},
        {"CharacterStates.Item[Velko].UpgradableLevel", "3"},
        {"SpriteInventoryState.Item[0].Sprite.Type", "1"},
        {"SpriteInventoryState.Item[0].Sprite.Name", "Owl"},
        {"SpriteInventoryState.Item[0].PackedData", "7"},
        {"LastClaimDate.CurrentTime", "12"},
        {"LastClaimDate.IsTrustedTime", "True"},
        {"VipSubscriptionDate", "4611686018427387916"},
    };
    for (const auto& [path, text] : expected) EXPECT_EQ(flat.ExtractData(path), text) << path;
    EXPECT_FALSE(flat.getDictionary().contains("CurrentTargettedOffer")) << "an absent text has no path";
}

TEST_F(FlatProfile, DatesKeepTheirKind) {
    for (const auto kind : {DateTime::Kind::Unspecified, DateTime::Kind::Utc, DateTime::Kind::Local}) {
        PlayerState state;
        state.FirstPlayedDate = DateTime(std::chrono::year(2024) / 5 / 17, std::chrono::hours(13), kind);
        const PlayerStateDictionary flat = PlayerStateDictionary::FromPlayerState(state);
        // The kind Local sets the top bit of the 64-bit number, which makes the text negative.
        EXPECT_EQ(flat.ExtractData("FirstPlayedDate").starts_with('-'), kind == DateTime::Kind::Local);
        const DateTime rebuilt = Rebuild(flat).FirstPlayedDate;
        EXPECT_EQ(rebuilt, state.FirstPlayedDate);
        // Checked by itself, because the time could survive while the kind is lost.
        EXPECT_EQ(rebuilt.GetKind(), kind);
    }
}

TEST_F(FlatProfile, ContainersGrowToFitAPath) {
    // Position 2 makes a list of three, with defaults before it, and slot 4 makes five slots. The
    // key "a.b]c" contains a dot and a bracket itself, so it has to end at the last bracket.
    const PlayerState state = Rebuild({{"SpriteInventoryState.Item[2].PackedData", "7"},
                                       {"SpriteSlots[4]", "1"},
                                       {"Inventory.Item[a.b]c]", "2"}});
    ASSERT_EQ(state.SpriteInventoryState.size(), 3u);
    EXPECT_EQ(state.SpriteInventoryState[1].PackedData, 0);
    EXPECT_EQ(state.SpriteInventoryState[2].PackedData, 7);
    EXPECT_EQ(state.SpriteSlots.size(), 5u);
    EXPECT_EQ(state.GetInventoryCount("a.b]c"), 2);
}

TEST_F(FlatProfile, ReadsObsoleteFieldsButDoesNotWriteThem) {
    const PlayerState state =
        Rebuild({{"SeenTicketsOverPopup", "true"}, {"FTUEState.Item[FTUE_Final]", "1"}});
    EXPECT_TRUE(state.SeenTicketsOverPopup);
    EXPECT_EQ(state.FTUEState.at("FTUE_Final"), 1);
    EXPECT_EQ(PlayerStateDictionary::FromPlayerState(state), PlayerStateDictionary::FromPlayerState({}));
}

TEST_F(FlatProfile, SkipsInvalidPairsAndAppliesTheRest) {
    // Paths that lead to no usable place are skipped without an error: wrong case, a list
    // addressed like an array or the reverse, and indices that are malformed or too large.
    const Pair unknown[] = {{"", "1"},
                            {"rings", "1"},
                            {"Rings.Value", "1"},
                            {"Rings[0]", "1"},
                            {"SpriteSlots.Item[0]", "1"},
                            {"SpriteSlots[-1]", "1"},
                            {"SpriteSlots[1", "1"},
                            {"SpriteSlots[one]", "1"},
                            {"EnteredEvents[0]", "1"},
                            {"EnteredEvents.Item[2000000000]", "1"},
                            {"EnteredEvents.Item[99999999999]", "1"},
                            {"EnteredEvents.Item[10001]", "1"},
                            {"EnteredEvents.Item[100]", "1"}, // too long for a profile of two values
                            {"SpriteInventoryState.Item[9].Nothing", "1"},
                            {"Stats.Item[a", "1"},
                            {"LastClaimDate.", "1"}};
    // Here the text does not fit the field, or the path stops at a whole container or record; each
    // pair logs one error. In the last one position 9 is acceptable, yet the failed text must not
    // leave a list of ten elements behind.
    const Pair unreadable[] = {{"Rings", "many"},
                               {"Rings", "99999999999"},
                               {"Rings", "1.5"},
                               {"AppRated", "1"},
                               {"GlobalMultiplier", "0x1"},
                               {"GlobalMultiplier", "Infinity"},
                               {"MusicVolume", "NaN"},
                               {"FriendsRequests.Item[0].RequestCurrentStatus", "Sent"},
                               {"VipSubscriptionDate", "17.5.2024"},
                               {"LastClaimDate", "1"},
                               {"Stats", "1"},
                               {"SpriteSlots", "1"},
                               {"SpriteInventoryState.Item[9].PackedData", "x"}};
    const PlayerStateDictionary untouched = PlayerStateDictionary::FromPlayerState(Rebuild({{"XP", "5"}}));
    const auto expectSkipped = [&](const Pair& pair, std::size_t errors) {
        // XP travels with each bad pair to show that the rest is still applied.
        const PlayerState state = Rebuild({pair, {"XP", "5"}});
        EXPECT_EQ(PlayerStateDictionary::FromPlayerState(state), untouched)
            << pair.first << " " << pair.second;
        // TakeErrors has to empty the log as well, or the counts would add up from pair to pair.
        EXPECT_EQ(TakeErrors().size(), errors) << pair.first << " " << pair.second;
    };
    for (const Pair& pair : unknown) expectSkipped(pair, 0);
    for (const Pair& pair : unreadable) expectSkipped(pair, 1);
}

TEST_F(FlatProfile, AppliesTransactionsAndComputesDifferencesByKey) {
    PlayerStateDictionary dictionary = Flat({{"a", "1"}, {"b", "2"}, {"c", "3"}});
    const auto pairs = [](std::initializer_list<Pair> list) {
        return PlayerStateDictionary::ToPlayerStateDataDictionary(Flat(list));
    };
    PlayerStateDataTransaction transaction;
    // Removal goes by the key alone: "b" goes although its text differs, and the missing "x" is
    // ignored. Adding "a" leaves the existing 1, and updating "y" creates nothing.
    transaction.m_removals = pairs({{"b", "another"}, {"x", "0"}});
    transaction.m_additions = pairs({{"a", "9"}, {"d", "4"}});
    transaction.m_updates = pairs({{"c", "5"}, {"y", "0"}});
    dictionary.ApplyTransaction(transaction);
    EXPECT_EQ(dictionary, Flat({{"a", "1"}, {"c", "5"}, {"d", "4"}}));

    const PlayerStateDictionary to = Flat({{"a", "1"}, {"c", "6"}, {"e", ""}});
    // An entry with an empty text counts as present, so "e" is an addition. Removals report the
    // old text of "d", edits the new text of "c".
    EXPECT_EQ(PlayerStateDictionary::GetDifference_Additions(dictionary, to), Flat({{"e", ""}}));
    EXPECT_EQ(PlayerStateDictionary::GetDifference_Removals(dictionary, to), Flat({{"d", "4"}}));
    EXPECT_EQ(PlayerStateDictionary::GetDifference_Edits(dictionary, to), Flat({{"c", "6"}}));
}

} // namespace
