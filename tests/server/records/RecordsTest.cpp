#include "server/codec/PQNetJSONSerializer.h"
#include "server/records/LoginRecords.h"
#include "server/records/SessionRecords.h"

#include "core/Platform.h"

#include <gtest/gtest.h>

namespace {

using namespace Zephrun;
using Kind = ValueType::Kind;

// Gives every number and text another value; nothing stays empty.
void Fill(const ValueType& type, void* value, int& next) {
    switch (type.ValueKind) {
    case Kind::Bool:
        *static_cast<bool*>(value) = true;
        break;
    case Kind::Int32:
        *static_cast<int32_t*>(value) = ++next;
        break;
    case Kind::Int64:
        *static_cast<int64_t*>(value) = (int64_t{1} << 40) + ++next;
        break;
    case Kind::Text:
        *static_cast<std::string*>(value) = "text " + std::to_string(++next);
        break;
    case Kind::Optional:
        Fill(*type.Optional->Element, type.Optional->Make(value), next);
        break;
    case Kind::List:
        type.List->Resize(value, 2);
        for (std::size_t i = 0; i < 2; ++i) Fill(*type.List->Element, type.List->At(value, i), next);
        break;
    case Kind::Record:
        for (const Member& member : type.Class().Members()) Fill(*member.Field, member.FieldOf(value), next);
        break;
    default:
        FAIL() << "no record has a " << type.Tag->Name;
    }
}

template <class Record>
void ExpectWholeTable() {
    Record record;
    const auto* start = reinterpret_cast<std::byte*>(&record);
    std::size_t end = 0;
    const auto align = [&](std::size_t alignment) { return (end + alignment - 1) / alignment * alignment; };
    for (const Member& member : Record::s_record.Members()) {
        EXPECT_EQ(static_cast<std::byte*>(member.FieldOf(&record)) - start, align(member.Field->Alignment))
            << "a member before " << member.Name << " is not listed";
        end = static_cast<std::byte*>(member.FieldOf(&record)) - start + member.Field->Size;
    }
    EXPECT_EQ(align(alignof(Record)), sizeof(Record)) << "the last member is not listed";
}

template <class Record>
void ExpectRoundTrip() {
    SCOPED_TRACE(Record::s_record.Name());
    ExpectWholeTable<Record>();

    Record record;
    int next = 0;
    Fill(valueType<Record>, &record, next);
    const std::string json = PQNetJSONSerializer::Encode(record.toObject());
    const PQNetObjectMap map = *PQNetJSONSerializer::Decode(json);
    const std::optional<Record> read = Record::fromObject(map);
    ASSERT_TRUE(read) << json;
    EXPECT_EQ(PQNetJSONSerializer::Encode(read->toObject()), json);

    for (const Member& member : Record::s_record.Members()) {
        PQNetObjectMap rest;
        for (const auto& [name, value] : map.Members()) {
            if ("m_" + name != member.Name) rest.Add(name, value);
        }
        EXPECT_EQ(rest.Members().size() + 1, map.Members().size());
        EXPECT_EQ(Record::fromObject(rest).has_value(), member.Field->ValueKind == Kind::Optional)
            << "without " << member.Name;
    }
}

template <class... Records>
void ExpectRoundTrips() {
    (ExpectRoundTrip<Records>(), ...);
}

TEST(ServerRecords, SurviveTheWayAndNeedWhatIsRequired) {
    ExpectRoundTrips<FirstResponse, LoginRequest, AdUnitSetup, LoginResponse, LogoutRequest, LogoutResponse,
                     KeepAliveRequest, KeepAliveResponse, CheckNameRequest, CheckNameResponse,
                     LiveStringEntry, GetLiveStringsResponse, PlayerStateDataPair, PlayerStateDataPairArray,
                     PlayerStateDataTransaction, GetPlayerStateResponse, PostPlayerStateRequest,
                     PostPlayerStateResponse, ConflictInfo, PlayerSnapshot, IAPTransactionInfo,
                     EventScoreReport, HiScoreReport, MessageClaim>();
}

template <class Record>
bool Reads(std::string_view json) {
    return Record::fromObject(*PQNetJSONSerializer::Decode(json)).has_value();
}

TEST(ServerRecords, ANestedFaultFailsTheWholeRecord) {
    EXPECT_TRUE(Reads<GetPlayerStateResponse>(R"({"status":0,"stateVersion":1,"currentPlayerState":{}})"));
    EXPECT_FALSE(Reads<GetPlayerStateResponse>(R"({"status":0,"stateVersion":1,"currentPlayerState":7})"));
    EXPECT_TRUE(Reads<PlayerStateDataPairArray>(R"({"playerStateData":[{"k":"a","v":""}]})"));
    EXPECT_FALSE(Reads<PlayerStateDataPairArray>(R"({"playerStateData":[{"k":"a"}]})"));
    EXPECT_FALSE(Reads<PlayerStateDataPairArray>(R"({"playerStateData":[null]})"));
    EXPECT_FALSE(Reads<PlayerStateDataPairArray>(R"({"playerStateData":{}})"));
    // Where a record may be missing, anything that is no object counts as missing.
    EXPECT_TRUE(Reads<PostPlayerStateResponse>(
        R"({"status":4,"stateVersion":2,"currentPlayerState":7,"newMessage":false})"));
}

} // namespace
