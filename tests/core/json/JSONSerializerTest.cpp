#include "core/json/JSONSerializer.h"

#include "core/json/JSONDictionary.h"
#include "core/routines/PQCoroutine.h"
#include "core/unused/json/JSONExtensions.h"
#include "platform/Errors.h"
#include "platform/data/Resources.h"
#include "platform/files/Files.h"
#include "shell/CharacterDefines.h"
#include "tests/TestFolder.h"
#include "tests/platform/EngineTest.h"

#include <cmath>

namespace {

using namespace Zephrun;

// Decodes the text and encodes it again. Returns "no JSON" if decoding fails.
std::string Reencode(std::string_view json) {
    bool success = false;
    const JSONPtr<IJsonObject> node = JSONSerializer::Decode(json, &success);
    if (!success) return "no JSON";
    return node ? JSONSerializer::Encode(*node) : "null";
}

TEST(JSONSerializer, ParsesValidInputAndRejectsInvalidInput) {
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
        {R"({1a":2})", R"({"a":2})"}, // a key's opening quote is not checked
        {R"("open)", "no JSON"},
        {"\"\\", "no JSON"},

        {R"("\"\\\/\b\f\n\r\t\q")", R"("\"\\/\b\f\n\r\t")"},
        {R"("\u0041\u00e9 \ud83d\ude00\u0001")", "\"Aé 😀\\u0001\""},
        {R"("a\跑b")", R"("ab")"},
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
    for (const auto& [json, expected] : cases) EXPECT_EQ(Reencode(json), expected) << json;
}

TEST(JSONSerializer, WritesUpToFourDecimalPlaces) {
    const std::pair<double, std::string_view> cases[] = {
        {2.5, "2.5"},           {0.05, "0.05"},   {0.00004, "0"}, {2.99996, "3"},
        {-1.23456, "-1.2346"},  {-0.00001, "-0"}, {12, "12"},     {1e20, "100000000000000000000"},
        {std::nan(""), "null"},
    };
    for (const auto& [value, expected] : cases)
        EXPECT_EQ(JSONSerializer::Encode(*JSONDouble::Create(value)), expected);
}

TEST(JSONSerializer, RejectsExcessiveNesting) {
    EXPECT_EQ(Reencode(std::string(200, '[') + std::string(200, ']')).size(), 400u);
    const std::string deep(1'000'000, '[');
    EXPECT_EQ(Reencode(deep), "no JSON");
    std::string zeros = "[";
    for (int i = 0; i < 600'000; ++i) zeros += "0,";
    EXPECT_EQ(Reencode(zeros + "]"), "no JSON") << "too many values";
    EXPECT_EQ(ObjectPool<JSONArray>::UsedObjectCount(), 0)
        << "what was read before the failure is given back";
}

TEST(JSONSerializer, RejectsDuplicateKeys) {
    EXPECT_THROW(Reencode(R"([1, {"a":1, "a":2}])"), DuplicateKeyError);
    EXPECT_EQ(ObjectPool<JSONHashtable>::UsedObjectCount(), 0);
    std::string large = "{";
    for (int i = 0; i < 50'000; ++i) large += "\"key" + std::to_string(i) + "\":1, ";
    EXPECT_THROW(Reencode(large + "\"key49999\":1}"), DuplicateKeyError);
}

class TypedDecode : public EngineTest {};

TEST_F(TypedDecode, LogsTheTextThatItCannotRead) {
    EXPECT_EQ(JSONSerializer::Decode<JSONHashtable>(R"({"a":5})")->GetInt("a"), 5);
    EXPECT_EQ(JSONSerializer::Decode<JSONHashtable>("[1]")->Count(), 0u);
    const std::string_view name = "\"Zoë\"";
    EXPECT_EQ(JSONSerializer::Decode<std::string>(std::as_bytes(std::span(name))), "Zo??");
    for (const std::string json : {"5", "null", R"({"a":"open)", R"({"a" 1})"}) {
        EXPECT_EQ(JSONSerializer::Decode<JSONHashtable>(json), nullptr);
        EXPECT_EQ(TakeErrors().back(), "Failed to decode json: " + json);
    }
}

// Randomly corrupted input is either parsed or rejected, and no node leaks.
TEST(JSONSerializer, SurvivesCorruptedInput) {
    constexpr std::string_view whole = R"({"a":[1, -2.5e3, true, null], "b":"\u00e9\n", )"
                                       R"("c":{"TokenDictionaryKey":"TokenDictionaryValue", 5:{"d":false}}})";
    constexpr std::string_view damage = "{}[]\":,\\u-.e09 \xE8";
    std::mt19937 random(1);
    for (int round = 0; round < 3'000; ++round) {
        std::string json(whole.substr(0, round % 3 == 0 ? 1 + random() % whole.size() : whole.size()));
        for (int i = 0; i < 3; ++i) json[random() % json.size()] = damage[random() % damage.size()];
        const std::vector<char> exact(json.begin(), json.end()); // lets ASan catch an overread
        try {
            const std::string read = Reencode({exact.data(), exact.size()});
            ASSERT_TRUE(read == "no JSON" || Reencode(read) != "no JSON") << json;
        } catch (const DuplicateKeyError&) {
        }
    }
    EXPECT_EQ(ObjectPool<JSONHashtable>::UsedObjectCount() + ObjectPool<JSONString>::UsedObjectCount(), 0);
}

struct Runner {
    REFLECTED_RECORD
    std::string Name;
    float Speed = 1;
    uint32_t Steps = 0;
    CharacterDefines::Type Type = CharacterDefines::Type::None;
    std::optional<bool> IsVip;
    std::vector<int32_t> Scores;
    std::map<std::string, double, std::less<>> Records;

    int32_t Runs() const { return static_cast<int32_t>(Scores.size()); }
};
DESCRIBE_RECORD(Runner, Runs, Name, Speed, Steps, Type, IsVip, Scores, Records)

TEST_F(TypedDecode, RoundTripsRecords) {
    constexpr std::string_view text =
        R"({"Name":"\u8dd1\ud83d\ude00\n", "Speed":0.123456, "Steps":4000000000, "Type":"None", "IsVip":null, )"
        R"("Scores":[1, 2], "Records":{"TokenDictionaryKey":"TokenDictionaryValue", "far":2.5}, "Runs":2})";
    std::optional<Runner> runner = JSONSerializer::Decode<Runner>(text);
    ASSERT_TRUE(runner);
    EXPECT_EQ(runner->Name, "跑😀\n");
    EXPECT_EQ(JSONSerializer::Encode(*runner), text);

    EXPECT_TRUE(
        JSONSerializer::Decode(*runner, R"({"IsVip":"TRUE", "Speed":"fast", "Scores":[7], "unknown":1})"));
    EXPECT_EQ(TakeErrors(), std::vector<std::string>{"Couldn't read JSON"});
    EXPECT_EQ(std::tuple(runner->IsVip, runner->Speed, runner->Scores, runner->Steps),
              std::tuple(true, 0.0f, std::vector{7}, 4000000000u));

    EXPECT_EQ(JSONSerializer::Decode<int32_t>("1.5"), std::nullopt);
    EXPECT_EQ(TakeErrors().size(), 2u);
    EXPECT_EQ(JSONSerializer::Encode(DateTime::FromUnixMilliseconds(1500)),
              R"("1970-01-01T00:00:01.5000000Z")");
    EXPECT_EQ(JSONSerializer::Encode(*JSONSerializer::Decode(std::as_bytes(std::span("\"é\"")))), R"("??")");
}

class Reward : public Asset {
    REFLECTED
public:
    int32_t m_amount = 0;
};
DESCRIBE_ASSET(Reward, Asset, m_amount)
class NamedReward : public Reward {
    REFLECTED
public:
    std::string m_title;
};
DESCRIBE_ASSET(NamedReward, Reward, m_title)

TEST_F(TypedDecode, CreatesTheSubclassNamedInTheJson) {
    const auto named =
        JSONSerializer::Decode<Reward>(R"({"typeOf":"NamedReward", "m_amount":3, "m_title":"x"})");
    EXPECT_EQ(named->m_amount, 3);
    EXPECT_EQ(dynamic_cast<NamedReward&>(*named).m_title, "x");
    EXPECT_EQ(&JSONSerializer::Decode<Reward>(R"({"typeOf":"RuntimeConfiguration"})")->Class(),
              &Reward::s_class);
}

TEST(JSONDictionary, UsesNodesAsKeys) {
    constexpr std::string_view text =
        R"({"TokenDictionaryKey":"TokenDictionaryValue", 5:"five", [1]:{"a":null}, "x":null})";
    const JSONPtr<IJsonObject> node = JSONSerializer::Decode(text);
    const auto& dictionary = dynamic_cast<const JSONDictionary&>(*node);
    ASSERT_EQ(dictionary.Count(), 3u);
    const IJsonObject* const key = dictionary.begin()->Key.get();
    EXPECT_EQ(ConvertTo<int32_t>(key), 5);
    EXPECT_EQ(dictionary.TryGet<std::string>(key), "five");
    EXPECT_EQ(dictionary.Get(JSONLong::Create(5).get()), nullptr);
    EXPECT_EQ(Reencode(text), text);
    EXPECT_EQ(JSONSerializer::Encode(*dictionary.Clone()), text);

    const JSONPtr<JSONDictionary> built = JSONDictionary::Create();
    built->Add(NodeOf(1), "one");
    built->Add(NodeOf("list"), std::vector{true});
    EXPECT_EQ(JSONSerializer::Encode(*built),
              R"({"TokenDictionaryKey":"TokenDictionaryValue", 1:"one", "list":[true]})");
    const IJsonObject* const one = built->begin()->Key.get();
    built->Add(one, "uno");
    built->Add((built->begin() + 1)->Key.get(), std::vector{1, 2});
    EXPECT_THROW(built->Add(one, 1), TypeMismatchError);
    EXPECT_THROW(built->Add(key, 1), KeyNotFoundError);
    EXPECT_EQ(JSONSerializer::Encode(*built),
              R"({"TokenDictionaryKey":"TokenDictionaryValue", 1:"uno", "list":[1, 2]})");

    EXPECT_EQ(Reencode(R"({"TokenDictionaryKey":"other"})"), R"({"TokenDictionaryKey":"other"})");
    EXPECT_EQ(Reencode(R"({"TokenDictionaryKey":"TokenDictionaryValue", null:1})"), "no JSON");
}

using FileImport = EngineTest;

TEST_F(FileImport, PassesFileContentsToTheCallback) {
    const TestFolder folder;
    Files::WriteWhole(folder / "a.json", "{}");
    Resources::AddFolder(folder.Path());
    std::vector<std::string> received;
    const auto record = [&](const std::string& text, const std::string& path) {
        received.push_back(path + text);
    };
    PQCoroutine& host = PQCoroutine::Instance();
    host.StartRoutine(JSONExtensions::ImportJsonFile(folder.Path(), "a.json", record));
    host.StartRoutine(
        JSONExtensions::ImportJsonFile("a.json", [&](const std::string& text) { received.push_back(text); }));
    host.StartRoutine(JSONExtensions::ImportJsonFile("", "a.json", record));
    host.StartRoutine(JSONExtensions::ImportJsonFile(folder.Path(), "b.json", record));
    EXPECT_TRUE(received.empty());
    RunFrames(1);
    EXPECT_EQ(received,
              (std::vector<std::string>{folder / "a.json{}", "{}", folder / "a.json{}", folder / "b.json"}));
    EXPECT_EQ(TakeErrors().size(), 1u);
    Resources::Reset();
}

} // namespace
