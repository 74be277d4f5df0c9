/*
 * Checks how server JSON is read into a PQNetObjectMap, taken out of it as typed values and
 * written again. Most tests send text through the decoder and back through the encoder and compare
 * the result, so one line covers both directions. Others look at the limits on nesting and size,
 * at the conversion of single members and at filling a record that already has values. Reading is
 * lenient about commas and trailing text, while the output has one fixed form.
 */
#include "server/codec/PQNetJSONSerializer.h"
#include "server/records/SessionRecords.h"

#include <gtest/gtest.h>

namespace {

using namespace Zephrun;

// Decodes the JSON and encodes it again. Returns "none" if it does not parse.
std::string Rewrite(std::string_view json) {
    const std::optional<PQNetObjectMap> map = PQNetJSONSerializer::Decode(json);
    // An empty object gives "{}", so it can be told from text that does not parse.
    return map ? PQNetJSONSerializer::Encode(*map) : "none";
}

TEST(ServerJson, ReadsLenientlyAndWritesStrictly) {
    constexpr std::string_view cases[][2] = {
        {R"({"a":1,"b":[1,2]})", R"({"a":1,"b":[1, 2]})"},
        {R"( { "a" : null , "b":{ } , "c":[ ] } the rest)", R"({"a":null,"b":{},"c":[]})"},
        {R"({,,"a":true "b":[1 2,,3,],})", R"({"a":true,"b":[1, 2, 3]})"},
        {R"({"a":[12, 1e3, 1E+02, 25e-1, -7, 1-2, 9223372036854775807, 9223372036854775808]})",
         R"({"a":[12, 1000, 100, "25e-1", -7, "1-2", 9223372036854775807, "9223372036854775808"]})"},
        {R"({"a":[0.1, 2.50, 16777220.0, 0.00001, 1.0e99]})",
         R"({"a":[0.1, 2.5, 1.677722E+07, 1E-05, "1.0e99"]})"},
        {R"({"a":"\"\\\/\b\f\n\r\t\x/"})", R"({"a":"\"\\/\b\f\n\r\t/"})"},
        {"{\"a\":\"é\x01\x7F 😀\"}", R"({"a":"\u00e9\u0001\u007f \ud83d\ude00"})"},
        {R"({"a":"\ud83d\ude00\u00E9"})", R"({"a":"\ud83d\ude00\u00e9"})"},
        {"[1]", "{}"},
        {"\"text\"", "{}"},
        {"12", "none"},
        {"null", "none"},
        {"", "none"},
        {R"({"a":1)", "none"},
        {R"({"a" 1})", "none"},
        {R"({"a":})", "none"},
        {R"({"a":"\u12)", "none"},
        {R"({"a":"\u12x4"})", "none"},
        {R"({"a":"open)", "none"},
        {R"({"a":"open\)", "none"},
        {R"({a:1})", "none"},
        {R"({"a":+1})", "none"},
    };
    for (const auto& [json, expected] : cases) EXPECT_EQ(Rewrite(json), expected) << json;
}

TEST(ServerJson, RejectsExcessiveNesting) {
    // A depth of 2 gives {"a":[[]]}.
    const auto nested = [](int depth) {
        return R"({"a":)" + std::string(depth, '[') + std::string(depth, ']') + "}";
    };
    // The object counts as a level too: with 99 lists there are 100 levels, which is the most that
    // is accepted.
    EXPECT_EQ(Rewrite(nested(99)), nested(99));
    EXPECT_EQ(Rewrite(nested(100)), "none");
    // Without a limit that applies while reading, a recursive parser would run out of stack here.
    EXPECT_EQ(Rewrite(std::string(1'000'000, '[')), "none");
}

// Compressed, such a list has a few hundred bytes.
TEST(ServerJson, RejectsTooManyValues) {
    // Three values give {"a":[0,0,0,]}. The comma at the end does no harm, as the lenient reader
    // skips it.
    const auto list = [](int values) {
        std::string json = R"({"a":[)";
        for (int i = 0; i < values; ++i) json += "0,";
        return json + "]}";
    };
    // The limit lies somewhere between these two sizes; the test does not fix its exact value.
    EXPECT_TRUE(PQNetJSONSerializer::Decode(list(900'000)));
    EXPECT_FALSE(PQNetJSONSerializer::Decode(list(1'100'000)));
}

TEST(ServerJson, LastDuplicateKeyWins) {
    int32_t value = 0;
    EXPECT_TRUE(PQNetJSONSerializer::Decode(R"({"a":1,"a":2})")->deserialize("a", value));
    EXPECT_EQ(value, 2);
}

// Deserialises the member "a" as a T and encodes it again. Returns "no" if the value is rejected.
template <class T>
std::string Read(std::string_view json) {
    T value{};
    // The result of Decode is used unchecked, so the JSON given to Read must parse.
    if (!PQNetJSONSerializer::Decode(json)->deserialize("a", value)) return "no";
    PQNetObjectMap map;
    map.serialize("a", value);
    return PQNetJSONSerializer::Encode(map);
}

TEST(ServerJson, ConvertsOrRejectsMembersByType) {
    // Halves are rounded to the even neighbour: 2.5 becomes 2 and 3.5 becomes 4.
    EXPECT_EQ(Read<int32_t>(R"({"a":2.5})"), R"({"a":2})");
    EXPECT_EQ(Read<int32_t>(R"({"a":3.5})"), R"({"a":4})");
    // This is one more than the largest int32_t. It is rejected instead of wrapping round, and the
    // next line shows that int64_t takes it.
    EXPECT_EQ(Read<int32_t>(R"({"a":2147483648})"), "no");
    EXPECT_EQ(Read<int64_t>(R"({"a":2147483648})"), R"({"a":2147483648})");
    EXPECT_EQ(Read<int64_t>(R"({"a":9.9e18})"), "no");
    EXPECT_EQ(Read<float>(R"({"a":3})"), R"({"a":3})");
    EXPECT_EQ(Read<int32_t>(R"({"a":"1"})"), "no");
    EXPECT_EQ(Read<int32_t>(R"({"a":null})"), "no");
    EXPECT_EQ(Read<bool>(R"({"a":1})"), "no");
    EXPECT_EQ(Read<std::string>(R"({"a":1})"), "no");
    EXPECT_EQ(Read<std::string>(R"({"a":null})"), "no");
    EXPECT_EQ(Read<std::vector<int32_t>>(R"({"a":[]})"), R"({"a":[]})");
    // One element of the wrong type rejects the whole list.
    EXPECT_EQ(Read<std::vector<int32_t>>(R"({"a":[1,"2"]})"), "no");

    using Text = std::optional<std::string>;
    // For optional text a missing member and null both mean no value, and no value is left out
    // when writing. An empty string is a value and stays. An optional number does not accept null,
    // as the last line shows.
    EXPECT_EQ(Read<Text>("{}"), "{}");
    EXPECT_EQ(Read<Text>(R"({"a":null})"), "{}");
    EXPECT_EQ(Read<Text>(R"({"a":""})"), R"({"a":""})");
    EXPECT_EQ(Read<Text>(R"({"a":1})"), "no");
    EXPECT_EQ(Read<std::optional<int64_t>>(R"({"a":null})"), "no");
}

TEST(ServerJson, TellsNumbersFromOtherValues) {
    // IsNumber asks for the type of the value, HoldsNumber also accepts text that reads as a
    // number. The string "-1.5" tells the two apart.
    struct {
        PQNetValue Value;
        bool IsNumber, HoldsNumber;
    } const cases[] = {
        {int64_t{0}, true, true},
        {1.5f, true, true},
        {std::string("-1.5"), false, true},
        {std::string("one"), false, false},
        {std::string(), false, false},
        {true, false, false},
        {{}, false, false},
        {PQNetObjectMap(), false, false},
    };
    for (const auto& [value, isNumber, holdsNumber] : cases) {
        EXPECT_EQ(PQNetObjectMap::isNumeric(value), isNumber) << value.index();
        EXPECT_EQ(PQNetJSONSerializer::IsNumeric(value), holdsNumber) << value.index();
    }
}

TEST(ServerJson, ReadsBytesAsAscii) {
    constexpr std::string_view json = R"({"a":"é1"})";
    // The é takes two bytes in UTF-8. Each byte outside ASCII becomes a question mark, hence two
    // of them before the 1.
    const std::optional<PQNetObjectMap> map = PQNetJSONSerializer::Decode(std::as_bytes(std::span(json)));
    ASSERT_TRUE(map);
    EXPECT_EQ(PQNetJSONSerializer::Encode(*map), R"({"a":"??1"})");
}

TEST(ServerJson, FillsAnExistingRecordWithWhatFits) {
    LiveStringEntry entry{.m_k = "key", .m_v = "value"};
    // The member "k" is missing and keeps its value, while the unknown member "other" is ignored.
    PQNetJSONSerializer::Decode(entry, R"({"v":"new","other":1})");
    EXPECT_EQ(entry.m_k + entry.m_v, "keynew");
    // A member of the wrong type does not keep the old text but empties it, so only "new" is left
    // of the two.
    PQNetJSONSerializer::Decode(entry, R"({"k":5})");
    EXPECT_EQ(entry.m_k + entry.m_v, "new");
    PQNetJSONSerializer::Decode(entry, R"({"v":)");
    EXPECT_EQ(entry.m_v, "new");
}

} // namespace
