#include "core/json/JSONSerializer.h"

#include "core/json/JSONDictionary.h"
#include "core/json/JSONExtensions.h"
#include "core/routines/PQCoroutine.h"
#include "platform/Errors.h"
#include "platform/data/Resources.h"
#include "platform/files/Files.h"
#include "tests/TestFolder.h"
#include "tests/platform/EngineTest.h"

#include <cmath>

namespace {

using namespace Zephrun;

// The text that a text reads back to, or "no JSON".
std::string Reread(std::string_view json) {
    bool success = false;
    const JSONPtr<IJsonObject> node = JSONSerializer::Decode(json, &success);
    if (!success) return "no JSON";
    return node ? JSONSerializer::Encode(*node) : "null";
}

TEST(JSONSerializer, ReadsAndWritesTexts) {
    const std::pair<std::string_view, std::string_view> cases[] = {
        {R"({"a":1, "b":[true, false], "c":"x", "d":0.25, "e":null})",
         R"({"a":1, "b":[true, false], "c":"x", "d":0.25, "e":null})"},
        {" \t{\"a\":1,,\"b\":[1 2,],} and more", R"({"a":1, "b":[1, 2]})"},
        {"[]", "[]"},
        {"{}", "{}"},
        {" null", "null"},
        {"", "no JSON"},
        {"True", "no JSON"},
        {"nul", "no JSON"},
        {"[1", "no JSON"},
        {R"({"a" 1})", "no JSON"},
        {R"({"a":})", "no JSON"},
        {R"({a:1})", "no JSON"},
        {R"("open)", "no JSON"},
        {"\"\\", "no JSON"},

        {R"("\"\\\/\b\f\n\r\t\q")", R"("\"\\/\b\f\n\r\t")"},
        {R"("\u0041\u00e9 \ud83d\ude00\u0001")", "\"Aé 😀\\u0001\""},
        {R"("\u12")", "no JSON"},
        {R"("\u00g1")", "no JSON"},

        {"-12", "-12"},
        {"007", "7"},
        {"1e5", "100000"},
        {"1.5e3", "1500"},
        {"5-", "-5"},
        {"-5-", R"("-5-")"},
        {"-0.5", "-0.5"},
        {"+5", "no JSON"},
        {"9223372036854775807", "9223372036854775807"},
        {"99999999999999999999", R"("99999999999999999999")"},
        {"1.2.3", R"("1.2.3")"},
    };
    for (const auto& [json, expected] : cases) EXPECT_EQ(Reread(json), expected) << json;
}

TEST(JSONSerializer, WritesDecimalsWithFourDigits) {
    const std::pair<double, std::string_view> cases[] = {
        {2.5, "2.5"},           {0.05, "0.05"},   {0.00004, "0"}, {2.99996, "3"},
        {-1.23456, "-1.2346"},  {-0.00001, "-0"}, {12, "12"},     {1e20, "100000000000000000000"},
        {std::nan(""), "null"},
    };
    for (const auto& [value, expected] : cases)
        EXPECT_EQ(JSONSerializer::Encode(*JSONDouble::Create(value)), expected);
}

TEST(JSONSerializer, RefusesWhatIsNestedTooDeeply) {
    EXPECT_EQ(Reread(std::string(200, '[') + std::string(200, ']')).size(), 400u);
    const std::string deep(1'000'000, '[');
    EXPECT_EQ(Reread(deep), "no JSON");
    EXPECT_EQ(ObjectPool<JSONArray>::UsedObjectCount(), 0)
        << "what was read before the failure is given back";
}

TEST(JSONSerializer, ANameStandsOnceInAnObject) {
    EXPECT_THROW(Reread(R"([1, {"a":1, "a":2}])"), DuplicateKeyError);
    EXPECT_EQ(ObjectPool<JSONHashtable>::UsedObjectCount(), 0);
    std::string large = "{";
    for (int i = 0; i < 50'000; ++i) large += "\"key" + std::to_string(i) + "\":1, ";
    EXPECT_THROW(Reread(large + "\"key49999\":1}"), DuplicateKeyError);
}

class TypedDecode : public EngineTest {};

TEST_F(TypedDecode, LogsWhatIsNoObject) {
    EXPECT_EQ(JSONSerializer::Decode<JSONHashtable>(R"({"a":5})")->GetInt("a"), 5);
    EXPECT_EQ(JSONSerializer::Decode<JSONHashtable>("[1]"), nullptr);
    EXPECT_EQ(JSONSerializer::Decode<JSONHashtable>("{"), nullptr);
    EXPECT_EQ(TakeErrors(),
              (std::vector<std::string>{"Failed to decode json: [1]", "Failed to decode json: {"}));
}

TEST(JSONDictionary, HoldsNodesByNodes) {
    constexpr std::string_view text =
        R"({"TokenDictionaryKey":"TokenDictionaryValue", 5:"five", [1]:{"a":null}, "x":null})";
    const JSONPtr<IJsonObject> node = JSONSerializer::Decode(text);
    const auto& dictionary = dynamic_cast<const JSONDictionary&>(*node);
    ASSERT_EQ(dictionary.Count(), 3u);
    const IJsonObject* const key = dictionary.begin()->Key.get();
    EXPECT_EQ(ConvertTo<int32_t>(key), 5);
    EXPECT_EQ(dictionary.TryGet<std::string>(key), "five");
    EXPECT_EQ(dictionary.Get(JSONLong::Create(5).get()), nullptr);
    EXPECT_EQ(Reread(text), text);
    EXPECT_EQ(JSONSerializer::Encode(*dictionary.Clone()), text);

    EXPECT_EQ(Reread(R"({"TokenDictionaryKey":"other"})"), R"({"TokenDictionaryKey":"other"})");
    EXPECT_EQ(Reread(R"({"TokenDictionaryKey":"TokenDictionaryValue", null:1})"), "no JSON");
}

using FileImport = EngineTest;

TEST_F(FileImport, HandsTextsOver) {
    const TestFolder folder;
    Files::WriteWhole(folder / "a.json", "{}");
    Resources::AddFolder(folder.Path());
    std::vector<std::string> told;
    const auto tell = [&](const std::string& text, const std::string& path) { told.push_back(path + text); };
    PQCoroutine& host = PQCoroutine::Instance();
    host.StartRoutine(JSONExtensions::ImportJsonFile(folder.Path(), "a.json", tell));
    host.StartRoutine(JSONExtensions::ImportJsonFile("a.json", tell));
    host.StartRoutine(JSONExtensions::ImportJsonFile(folder.Path(), "b.json", tell));
    EXPECT_TRUE(told.empty());
    RunFrames(1);
    EXPECT_EQ(told, (std::vector<std::string>{folder / "a.json{}", folder / "a.json{}", folder / "b.json"}));
    EXPECT_EQ(TakeErrors().size(), 1u);
    Resources::ForgetFolders();
}

} // namespace
