#include "ui/binding/PropertyBinding.h"

#include "tests/ui/LayoutTest.h"
#include "ui/binding/IntCounter.h"
#include "ui/binding/RollingNumber.h"

namespace {

using namespace Zephrun;

enum class Mood { Calm, Windy };

} // namespace

DESCRIBE_ENUM(Mood, Calm, Windy)

namespace {

class Board : public Component {
    REFLECTED
public:
    int32_t Doubled() const { return m_integer * 2; }
    const std::string& Label() const { return m_label; }
    void SetLabel(const std::string& label) { m_label = "<" + label + ">"; }
    void CountEvent() { ++m_events; }

    int32_t m_integer = 0;
    int64_t m_long = 0;
    float m_float = 0;
    bool m_flag = false;
    std::string m_text;
    std::string m_label;
    Mood m_mood = Mood::Windy;
    Ref<Component> m_component;
    Ref<Board> m_board;
    PropertyReference m_property;
    int m_events = 0;
};
DESCRIBE(Board, Component, Doubled, Label, SetLabel, CountEvent, m_integer, m_long, m_float, m_flag, m_text,
         m_mood, m_component, m_board, m_property, m_events)

class PropertyBindings : public LayoutTest {
protected:
    Board& m_source = Object::Make("source").Add<Board>();
    Board& m_target = Object::Make("target").Add<Board>();
};

TEST_F(PropertyBindings, ConvertSupportedTypesAndLogOthers) {
    m_source.m_integer = 12;
    m_source.m_float = 2.5f;
    m_source.m_text = "7";
    m_source.m_flag = true;
    m_source.m_board = &m_source;
    const auto copy = [&](std::string_view from, std::string_view to) {
        PropertyReference target(&m_target, to);
        target.Set(PropertyReference(&m_source, from).Get());
        return target.Get();
    };
    EXPECT_EQ(copy("m_integer", "m_text"), Value::Of(std::string("12")));
    EXPECT_EQ(copy("Doubled", "m_text"), Value::Of(std::string("24")));
    EXPECT_EQ(copy("m_float", "m_text"), Value::Of(std::string("2.5")));
    EXPECT_EQ(copy("m_flag", "m_text"), Value::Of(std::string("True")));
    EXPECT_EQ(copy("m_mood", "m_text"), Value::Of(std::string("Windy")));
    EXPECT_EQ(copy("m_text", "m_integer"), Value::Of(7));
    EXPECT_EQ(copy("m_text", "m_float"), Value::Of(7.0f));
    EXPECT_EQ(copy("m_float", "m_integer"), Value::Of(2)); // rounds half to even
    m_source.m_float = 3.5f;
    EXPECT_EQ(copy("m_float", "m_integer"), Value::Of(4));
    EXPECT_EQ(copy("m_text", "Label"), Value::Of(std::string("<7>")));
    EXPECT_EQ(copy("m_board", "m_component"), Value::Of(Ref<Component>(&m_source)));
    EXPECT_TRUE(TakeErrors().empty());

    for (const char* text : {"1.5", "24,645"}) { // the separators depend on the language
        m_source.m_text = text;
        EXPECT_EQ(copy("m_text", "m_integer"), Value::Of(4));
    }
    copy("m_integer", "m_float");
    copy("m_long", "m_integer");
    EXPECT_EQ(TakeErrors().size(), 4u);
}

TEST_F(PropertyBindings, SetTheActiveFlagAndIgnoreMissingTargets) {
    PropertyReference active(&m_target, "active");
    EXPECT_TRUE(active.Set(false));
    EXPECT_FALSE(m_target.Owner().IsActive());
    EXPECT_EQ(active.Get(), Value::Of(false));

    PropertyReference missing(&m_target, "m_nothing");
    EXPECT_TRUE(missing.Get().IsEmpty());
    EXPECT_FALSE(missing.Set(1));
    PropertyReference integer(&m_target, "m_integer");
    integer.Set(5);
    integer.Set(Value()); // an empty value writes the default
    EXPECT_EQ(m_target.m_integer, 0);
    Object::DestroyNow(&m_target.Owner());
    EXPECT_TRUE(integer.Get().IsEmpty());
    EXPECT_FALSE(integer.Set(1) || active.Set(true) || integer.IsValid());
}

TEST_F(PropertyBindings, WriteTheSameNumberAgainAfterAnEmptyValue) {
    PropertyReference text(&m_target, "m_text");
    text.Set(5);
    text.Set(Value());
    EXPECT_EQ(m_target.m_text, "");
    text.Set(5);
    EXPECT_EQ(m_target.m_text, "5");
}

TEST_F(PropertyBindings, FollowTheirSourceWhenDeclaredInALayoutFile) {
    WriteScene("test", R"(<scene><object name="page">
        <Board m_integer="1" m_flag="true"/>
        <object name="line" active="{page.m_flag}"><Board m_text="{page.m_integer}" m_property="page.m_text"/></object>
      </object></scene>)");
    Scenes::Load("test");
    RunFrames(2);
    auto* page = Scenes::FindObject("page")->Get<Board>();
    auto* line = Scenes::FindObject("line")->Get<Board>();
    EXPECT_EQ(line->m_text, "1");
    line->m_property.Set(std::string("written"));
    EXPECT_EQ(page->m_text, "written");

    page->m_integer = 1234567;
    RunFrames(2);
    EXPECT_EQ(line->m_text, "1,234,567");
    line->Owner().SetActive(false);
    page->m_integer = 8;
    line->Owner().SetActive(true);
    EXPECT_EQ(line->m_text, "8") << "the old value would show for a frame";
    page->m_flag = false;
    RunFrames(1);
    EXPECT_FALSE(line->Owner().IsActive());
    page->m_flag = true;
    RunFrames(1);
    EXPECT_TRUE(line->Owner().IsActive());
}

TEST_F(PropertyBindings, OnStartCopiesOnceEvenIfEnabledAgain) {
    auto& binding = m_source.Owner().Add<PropertyBinding>();
    binding.source.Set(&m_source, "m_integer");
    binding.target.Set(&m_target, "m_integer");
    binding.update = PropertyBinding::UpdateCondition::OnStart;
    m_source.m_integer = 1;
    RunFrames(1);
    m_source.m_integer = 2;
    binding.SetEnabled(true);
    RunFrames(1);
    EXPECT_EQ(m_target.m_integer, 1);
}

TEST_F(PropertyBindings, BiDirectionalCopiesTheChangedSideAndPrefersTheSource) {
    auto& binding = m_source.Owner().Add<PropertyBinding>();
    binding.source.Set(&m_source, "m_integer");
    binding.target.Set(&m_target, "m_integer");
    binding.direction = PropertyBinding::Direction::BiDirectional;
    const auto expectBoth = [&](int value) {
        RunFrames(1);
        EXPECT_EQ(m_source.m_integer, value);
        EXPECT_EQ(m_target.m_integer, value);
    };
    m_source.m_integer = 3;
    expectBoth(3);
    m_target.m_integer = 4;
    expectBoth(4);
    m_source.m_integer = 5;
    m_target.m_integer = 6;
    expectBoth(5);
}

TEST_F(PropertyBindings, IntCounterEndsExactlyAndRaisesTheMidValueEvent) {
    WriteScene("test", R"xml(<object>
        <Board m_long="60000000"/>
        <IntCounter m_defaultEndValue="123456789" m_midValue="this.m_long" m_onMidValueReached="this.CountEvent()"/>
      </object>)xml");
    Scenes::Load("test");
    RunFrames(1);
    auto& counter = *Scenes::FindFirst<IntCounter>();
    counter.StartCounter();
    RunFrames(30);
    EXPECT_GT(counter.Output(), 50000000);
    EXPECT_LT(counter.Output(), 70000000);
    RunFrames(40);
    EXPECT_EQ(counter.Output(), 123456789);
    EXPECT_EQ(counter.Get<Board>()->m_events, 1);

    PropertyReference(&counter, "m_defaultEndValue").Set(int64_t(123456999));
    counter.ContinueCounter();
    EXPECT_LT(counter.Output(), 123456999);
    counter.SkipCounter();
    RunFrames(2);
    EXPECT_EQ(counter.Output(), 123456999);

    PropertyReference(&counter, "m_counterDuration").Set(0.0f);
    counter.ResetCounter();
    EXPECT_EQ(counter.Output(), 123456999);
}

TEST_F(PropertyBindings, RollingNumberContinuesFromItsCurrentValue) {
    WriteScene(
        "test",
        R"(<object><Board m_integer="1000"/><RollingNumber m_numberInput="this.m_integer"/></object>)");
    Scenes::Load("test");
    RunFrames(1);
    auto& number = *Scenes::FindFirst<RollingNumber>();
    EXPECT_EQ(number.Output(), 1000);
    number.Get<Board>()->m_integer = 2000;
    RunFrames(10);
    const int64_t halfway = number.Output();
    EXPECT_NEAR(halfway, 1500, 200);
    number.Get<Board>()->m_integer = 0;
    RunFrames(1);
    EXPECT_NEAR(number.Output(), halfway, 150);
    RunFrames(30);
    EXPECT_EQ(number.Output(), 0);
}

} // namespace
