#include "core/time/PQTime.h"
#include "platform/files/SettingsFile.h"
#include "platform/objects/Object.h"
#include "platform/text/Format.h"
#include "server/abtests/ABFileParser.h"
#include "server/abtests/ABGameObjectDestroyer.h"
#include "tests/platform/EngineTest.h"

enum class TunedMood { Calm = 1, Wild = 4 };
DESCRIBE_ENUM(TunedMood, Calm, Wild)

namespace Zephrun {
namespace {

struct TunedStep {
    REFLECTED_RECORD
    int32_t m_length = 0;
};

class TunedComponent : public Component {
    REFLECTED
public:
    void OnABOverrideSet() { ++m_messages; }

    std::string m_name = "old";
    int32_t m_count = 1;
    double m_factor = 0;
    bool m_isOn = false;
    TunedMood m_mood = TunedMood::Calm;
    int64_t m_id = 0;
    std::vector<float> m_speeds{1, 2, 3};
    std::deque<bool> m_switches{true, true};
    TunedStep m_first;
    std::vector<TunedStep> m_steps{3};
    int m_messages = 0;
};

DESCRIBE_RECORD(TunedStep, m_length)
DESCRIBE(TunedComponent, Component, OnABOverrideSet, m_name, m_count, m_factor, m_isOn, m_mood, m_id,
         m_speeds, m_switches, m_first, m_steps)

class ABTestingTest : public EngineTest {
protected:
    ABTestingTest() {
        m_clock.Add<PQTime>();
        const std::vector<std::string> toAdd{"TunedComponent", "NoSuchComponent", "TunedStep"};
        platform::Property(ABTesting::s_class, "m_componentsToAdd").Write(&m_test, &toAdd);
        SetTime("01/06/2027 09:00");
    }

    static void SetTime(std::string_view text) {
        PQTime::UpdateTimeFromTrustedSource(Date(text).ToUnixMilliseconds(), true);
    }
    static DateTime Date(std::string_view text) {
        return *DateTime::Parse(text, ABFileParser::EndTimeFormat);
    }

    Object& m_clock = Object::Make("clock");
    Object& m_object = Object::Make("inner", &Object::Make("outer"));
    TunedComponent& m_tuned = m_object.Add<TunedComponent>();
    ABTesting& m_test = m_object.Add<ABTesting>();

    bool Set(std::string_view path, const std::optional<std::string>& text) {
        return m_test.ApplyOverrideToObject(TunedComponent::s_class, &m_tuned, path, text);
    }
};

TEST_F(ABTestingTest, TextsBecomeValuesOfTheFieldsOnTheirPaths) {
    for (const auto& [path, text] :
         std::initializer_list<std::pair<std::string_view, std::string>>{{"m_name", "new"},
                                                                         {"m_count", " -5 "},
                                                                         {"m_factor", "2.5"},
                                                                         {"m_isOn", "TRUE"},
                                                                         {"m_mood", "4"},
                                                                         {"m_speeds[5]", "9"},
                                                                         {"m_switches[0]", "False"},
                                                                         {"m_switches[3]", "True"},
                                                                         {"m_first.m_length", "7"},
                                                                         {"m_steps[1].m_length", "8"}})
        EXPECT_TRUE(Set(path, text)) << path;
    EXPECT_EQ(m_tuned.m_name, "new");
    EXPECT_EQ(m_tuned.m_count, -5);
    EXPECT_EQ(m_tuned.m_factor, 2.5);
    EXPECT_TRUE(m_tuned.m_isOn);
    EXPECT_EQ(m_tuned.m_mood, TunedMood::Wild);
    EXPECT_EQ(m_tuned.m_speeds, (std::vector<float>{1, 2, 3, 0, 0, 9}));
    EXPECT_EQ(m_tuned.m_switches, (std::deque<bool>{false, true, false, true}));
    EXPECT_EQ(m_tuned.m_first.m_length, 7);
    EXPECT_EQ(m_tuned.m_steps[1].m_length, 8);

    // An index on a single field is ignored, and a missing text is the default.
    EXPECT_TRUE(Set("m_count[3]", std::nullopt));
    EXPECT_EQ(m_tuned.m_count, 0);
}

TEST_F(ABTestingTest, APathOrTextThatDoesNotFitChangesNothing) {
    struct Case {
        std::string_view Path;
        std::string Text;
        bool Matches;
        std::string_view Error; // empty if nothing is logged
    };
    for (const Case& wrong : std::initializer_list<Case>{
             {"m_missing", "1", false, ""},
             {"m_name.m_length", "1", false, ""},
             {"m_count", "many", true,
              "EXCEPTION: \"many\" is not valid, while trying to modify int type, for "},
             {"m_mood", "3", true, "EXCEPTION: "},
             {"m_speeds[x]", "1", true, "EXCEPTION: "},
             {"m_speeds[7]", "fast", true, "EXCEPTION: "},
             {"m_speeds", "1", true, "Array index -1 out of range for m_speeds on inner"},
             {"m_speeds[4096]", "1", true, "Array index 4096 out of range for m_speeds[4096] on inner"},
             {"m_id", "1", true, "Property type long"},
             {"m_steps[0]", "1", true, "Property type "},
             {"m_steps[7].m_length", "1", false, "Field index out of bounds m_steps[7].m_length on inner"}}) {
        EXPECT_EQ(Set(wrong.Path, wrong.Text), wrong.Matches) << wrong.Path;
        const std::vector<std::string> errors = TakeErrors();
        ASSERT_EQ(errors.size(), wrong.Error.empty() ? 0 : 1) << wrong.Path;
        if (!errors.empty()) {
            EXPECT_TRUE(errors[0].starts_with(wrong.Error)) << errors[0];
        }
    }
    EXPECT_EQ(m_tuned.m_count, 1);
    EXPECT_EQ(m_tuned.m_speeds.size(), 3);
}

TEST_F(ABTestingTest, AFileSetsValuesUntilTheyExpire) {
    const auto file = ABFileParser::ParseUnencryptedABTestFile(R"({"outer_inner": {
        "a": {"component_type": "TunedComponent", "component_index": 0,
              "m_count": {"value": "10", "endTime": "01/06/2027 10:00", "expiredValue": "2"},
              "m_name": {"value": "noon", "endTime": "01/06/2027 12:00"}},
        "b": {"component_type": "TunedComponent", "component_index": 1, "m_count": {"value": "3"}},
        "c": {"component_type": "NoSuchComponent", "component_index": 0, "m_count": {"value": "4"}},
        "d": {"component_type": "TunedStep", "component_index": 0, "m_length": {"value": "4"}},
        "e": {"component_type": "ABTesting", "component_index": 2147483647}},
        "somewhere else": {}})");
    ASSERT_TRUE(file);
    EXPECT_EQ(ABTesting::SetOverrides(file), Date("01/06/2027 10:00"));
    EXPECT_EQ(m_tuned.m_count, 10);
    EXPECT_EQ(m_tuned.m_messages, 1);
    ASSERT_EQ(m_object.GetAll<TunedComponent>().size(), 2) << "a missing component is added";
    EXPECT_EQ(m_object.GetAll<TunedComponent>()[1]->m_count, 3);
    EXPECT_EQ(m_object.GetAll<ABTesting>().size(), 1) << "only listed components are added";

    SetTime("01/06/2027 10:00");
    EXPECT_EQ(ABTesting::ApplyAllOverrides(), Date("01/06/2027 12:00"));
    EXPECT_EQ(m_tuned.m_count, 2);
    EXPECT_EQ(m_tuned.m_name, "noon");
    EXPECT_EQ(m_object.GetAll<TunedComponent>().size(), 2);

    SetTime("01/06/2027 09:00");
    m_engine.SetSuspended(true); // from now on the time is not trusted
    m_engine.SetSuspended(false);
    EXPECT_EQ(ABTesting::ApplyAllOverrides(), std::nullopt);
    EXPECT_EQ(m_tuned.m_name, "");
}

TEST_F(ABTestingTest, ASnapshotIsAFileThatChangesNothing) {
    const ABTesting::ABObject snapshot = m_test.SnapshotAllFields();
    EXPECT_EQ(snapshot.m_objectIdentifier, "outer_inner");
    const ABTesting::ABComponent* const tuned = snapshot.FindComponent("TunedComponent", 0);
    ASSERT_TRUE(tuned);
    for (const auto& [path, value] :
         std::initializer_list<std::pair<std::string_view, std::string_view>>{{"m_name", "old"},
                                                                              {"m_mood", "1"},
                                                                              {"m_speeds[2]", "3"},
                                                                              {"m_switches[1]", "True"},
                                                                              {"m_steps[0].m_length", "0"}}) {
        ASSERT_TRUE(tuned->FindProperty(path)) << path;
        EXPECT_EQ(tuned->FindProperty(path)->m_value, value);
    }
    m_test.ApplyOverrides(snapshot);
    EXPECT_EQ(m_test.SnapshotAllFields().FindComponent("TunedComponent", 0)->m_properties.size(),
              tuned->m_properties.size());
}

TEST_F(ABTestingTest, AnOverrideCanRemoveAnObjectThatIsCreatedLater) {
    ABTesting::SetOverrides(ABFileParser::ParseUnencryptedABTestFile(
        R"({"extra": {"a": {"component_type": "ABGameObjectDestroyer", "component_index": 0,
                            "m_destroyGameObject": {"value": "True"}}}})"));
    const Ref<Object> extra = &Object::Make("extra");
    extra->Add<ABGameObjectDestroyer>();
    RunFrames(2);
    EXPECT_TRUE(extra);
    extra->Add<ABTesting>();
    RunFrames(2);
    EXPECT_FALSE(extra);
}

TEST(ABFileParser, RejectsAFileWithAnInvalidPart) {
    const auto parse = [](std::string_view component) {
        return ABFileParser::ParseUnencryptedABTestFile(
            platform::Format(R"({{"object": {{"a": {{{0}}}}}}})", component));
    };
    ASSERT_TRUE(parse(R"("component_type": "T", "component_index": 1, "m": {"value": "1"})"));
    EXPECT_EQ(parse(R"("component_index": 1)")->at(0).m_components.at(0).m_componentIndex, 1);
    for (const std::string_view wrong :
         {R"("component_type": 1)", R"("component_index": 1.0)", R"("component_index": 9999999999)",
          R"("m": "1")", R"("m": {"value": 1})", R"("m": {"endTime": "1/06/2027 10:00"})",
          R"("m": {"endTime": "01/06/2027 10:00:00"})", R"("m": {"endTime": null})"})
        EXPECT_FALSE(parse(wrong)) << wrong;
    EXPECT_FALSE(ABFileParser::ParseUnencryptedABTestFile(R"({"object": 1})"));
    EXPECT_TRUE(ABFileParser::ParseUnencryptedABTestFile("no JSON")->empty());
}

TEST(ABFileParser, ReadsOnlyFilesThatWereEncryptedWithTheKey) {
    platform::SettingsFile::Override("save.initialisationVector", "0123456789abcdef");
    platform::SettingsFile::Override("abTest.key", "fedcba9876543210");
    const std::string bytes = ABFileParser::EncryptABTest(R"({"object": {}})");
    EXPECT_EQ(bytes.size(), 16);
    EXPECT_EQ(ABFileParser::ParseABTestFile(bytes)->size(), 1);
    EXPECT_FALSE(ABFileParser::ParseABTestFile(bytes + "x"));
    EXPECT_FALSE(ABFileParser::ParseABTestFile(""));
    platform::SettingsFile::Override("abTest.key", "");
    EXPECT_FALSE(ABFileParser::ParseABTestFile(bytes));
}

} // namespace
} // namespace Zephrun
