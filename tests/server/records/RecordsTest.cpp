/*
 * Checks that the server's records survive the way to JSON and back, and that reading refuses
 * input without the members a record needs. ExpectRoundTrip works from a record type's own member
 * table: it fills a record, encodes it, reads it back and then leaves out one member at a time.
 * The other tests fix the exact JSON of a transaction and show how far a wrong nested value
 * spreads.
 */
#include "server/codec/PQNetJSONSerializer.h"
#include "server/records/EventRecords.h"
#include "server/records/FriendRecords.h"
#include "server/records/InboxRecords.h"
#include "server/records/LoginRecords.h"
#include "server/records/ReportRecords.h"
#include "server/records/SessionRecords.h"
#include "tests/RecordTable.h"

namespace {

using namespace Zephrun;

template <class Record>
void ExpectRoundTrip() {
    // The checks below are shared by the whole list of records, so a failure needs the record's
    // name to be understood.
    SCOPED_TRACE(Record::s_record.Name());
    ExpectWholeTable<Record>();

    Record record;
    int next = 0;
    FillValue(valueType<Record>, &record, next);
    const std::string json = PQNetJSONSerializer::Encode(record.toObject());
    const PQNetObjectMap map = *PQNetJSONSerializer::Decode(json);
    const std::optional<Record> read = Record::fromObject(map);
    // Stops here if the record was refused, since the next line dereferences it.
    ASSERT_TRUE(read) << json;
    // Comparing the two JSON texts avoids the need for an equality operator on the records.
    EXPECT_EQ(PQNetJSONSerializer::Encode(read->toObject()), json);

    for (const Member& member : Record::s_record.Members()) {
        PQNetObjectMap rest;
        for (const auto& [name, value] : map.Members()) {
            // The table's names carry a prefix that the JSON keys lack: m_status in the table is
            // status in the JSON.
            if ("m_" + name != member.Name) rest.Add(name, value);
        }
        // Proves that exactly one member was left out. If a table name matched no key, nothing
        // would be missing and the next check would say nothing about that member.
        EXPECT_EQ(rest.Members().size() + 1, map.Members().size());
        // Reading without the member must succeed exactly when the table marks it as optional.
        EXPECT_EQ(Record::fromObject(rest).has_value(), member.Field->Optional != nullptr)
            << "without " << member.Name;
    }
}

// The fold over the comma operator runs the records one after another, in the order of the list.
template <class... Records>
void ExpectRoundTrips() {
    (ExpectRoundTrip<Records>(), ...);
}

TEST(ServerRecords, SurviveARoundTripAndRejectMissingRequiredMembers) {
    // A record type is covered only if it is named in this list.
    ExpectRoundTrips<
        FirstResponse, LoginRequest, AdUnitSetup, LoginResponse, LogoutRequest, LogoutResponse,
        KeepAliveRequest, KeepAliveResponse, CheckNameRequest, CheckNameResponse, LiveStringEntry,
        GetLiveStringsResponse, PlayerStateDataPair, PlayerStateDataPairArray, PlayerStateDataTransaction,
        GetPlayerStateResponse, PostPlayerStateRequest, PostPlayerStateResponse, ConflictInfo, PlayerSnapshot,
        IAPTransactionInfo, EventScoreReport, HiScoreReport, MessageClaim, RewardDef, EventRewardDef,
        EventParamPair, EventDef, EventsFetchResponse, EventLeaderboardEntry, EventSegmentEntry, EventData,
        EventDataRequest, EventDataResponse, EventEnterRequest, EventEnterResponse,
        GetFriendLeaderboardResponse, MessageItem, GetMessagesResponse, PostMessageRequest,
        PostMessageResponse, PostNotificationMessage, PostNotificationRequest, PostNotificationResponse,
        ActiveFriend, FriendEntry, UpdateFriendsRequest, UpdateFriendsResponse, CustomFriendRequest,
        CustomFriendResponse, PostPnsTokenRequest, PostPnsTokenResponse, PostDOBCurrencyRequest,
        PostDOBCurrencyResponse, PostExceptionRequest, PostTrackInviteRequest, PostTrackResponse,
        RedeemPromocodeResponse>();
}

// This format must stay stable: saves contain it and the server reads it.
TEST(ServerRecords, TransactionUsesTheExpectedKeys) {
    // The additions hold an empty list and the removals hold none, which must stay distinct: the
    // first is written as an empty array, the second as an object without the key. Numbers that
    // are not set here are still written, as 0.
    const PlayerStateDataTransaction transaction{
        .m_transactionName = "End of Run",
        .m_additions = {.m_playerStateData = std::vector<PlayerStateDataPair>()},
        .m_updates = {.m_playerStateData = std::vector{PlayerStateDataPair{.m_k = "Rings", .m_v = "7"}}},
        .m_goldRingsDelta = 7,
        .m_conflictLocalBaseVersion = -1,
        .m_hiScore = HiScoreReport{.m_score = 900}};
    // The whole text is compared, so a change in the order of the keys fails as well as a change
    // in their names.
    EXPECT_EQ(
        PQNetJSONSerializer::Encode(transaction.toObject()),
        R"({"transactionName":"End of Run","additions":{"playerStateData":[]},"removals":{},)"
        R"("updates":{"playerStateData":[{"k":"Rings","v":"7"}]},"checksum":0,"korrinRingsFreeDelta":0,)"
        R"("korrinRingsPurchasedDelta":0,"goldRingsDelta":7,"conflictLocalBaseVersion":-1,)"
        R"("hiScore":{"score":900,"snapshot":{"playerData1":0,"playerData2":0}}})");
}

template <class Record>
bool CanRead(std::string_view json) {
    // The decoded value is dereferenced without a check, so the text must be valid JSON. Only the
    // record may refuse it.
    return Record::fromObject(*PQNetJSONSerializer::Decode(json)).has_value();
}

TEST(ServerRecords, InvalidNestedValueFailsTheWholeRecord) {
    // An empty object is accepted because the list inside it is optional. The number in the next
    // line is not an object, and this member is required.
    EXPECT_TRUE(CanRead<GetPlayerStateResponse>(R"({"status":0,"stateVersion":1,"currentPlayerState":{}})"));
    EXPECT_FALSE(CanRead<GetPlayerStateResponse>(R"({"status":0,"stateVersion":1,"currentPlayerState":7})"));
    EXPECT_TRUE(CanRead<PlayerStateDataPairArray>(R"({"playerStateData":[{"k":"a","v":""}]})"));
    // One pair without its v fails the whole list; the pair is not skipped.
    EXPECT_FALSE(CanRead<PlayerStateDataPairArray>(R"({"playerStateData":[{"k":"a"}]})"));
    EXPECT_FALSE(CanRead<PlayerStateDataPairArray>(R"({"playerStateData":[null]})"));
    EXPECT_FALSE(CanRead<PlayerStateDataPairArray>(R"({"playerStateData":{}})"));
    // For an optional record, any value that is not an object counts as missing.
    EXPECT_TRUE(CanRead<PostPlayerStateResponse>(
        R"({"status":4,"stateVersion":2,"currentPlayerState":7,"newMessage":false})"));
}

} // namespace
