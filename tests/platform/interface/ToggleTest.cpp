/*
 * Checks that toggles in a group exclude each other and in which order they tell their listeners.
 * Both toggles call a listener that appends the object's name and new state to one shared string,
 * so the order of the events can be read from it.
 */
#include "platform/interface/Toggle.h"
#include "platform/interface/ToggleGroup.h"
#include "tests/platform/interface/InterfaceTest.h"

namespace {

using namespace platform;

class ToggleTest : public InterfaceTest {
protected:
    static Toggle& Find(std::string_view name) { return *Scenes::FindObject(name)->Get<Toggle>(); }
    void Note(const Toggle& toggle, bool isOn) { m_seen += toggle.Name() + (isOn ? "+" : "-"); }

    std::string m_seen;
};

class ToggleListener : public Component {
    REFLECTED
public:
    void Hear(bool isOn) { s_heard += Name() + (isOn ? "+ " : "- "); }
    // Static, so that both listeners write into the same text. It outlives the scene and has to be
    // emptied by whoever reads it.
    static inline std::string s_heard;
};
DESCRIBE(ToggleListener, Component, Hear)

TEST_F(ToggleTest, AGroupSwitchesTheOthersOffBeforeTheNewToggleNotifies) {
    Show(R"xml(<object name="choice"><ToggleGroup/></object>
            <toggle name="a" rect="left 0 0 99 99" group="choice" isOn="true" mark="dot"
                    onValueChanged="this.Hear()">
              <ToggleListener/><image name="dot"/>
            </toggle>
            <toggle name="b" rect="right 0 0 99 99" group="choice" onValueChanged="this.Hear()">
              <ToggleListener/>
            </toggle>)xml");
    const auto heard = [] { return std::exchange(ToggleListener::s_heard, {}); };
    // Drops whatever was raised while the page was being built.
    heard();
    Object& mark = *Scenes::FindObject("dot");
    EXPECT_TRUE(mark.IsActive());

    Tap("b");
    EXPECT_EQ(heard(), "a- b+ ");
    EXPECT_FALSE(mark.IsActive());
    Tap("b"); // the player cannot switch the last toggle off
    EXPECT_EQ(heard(), "");
    Find("a").SetIsOn(true); // a change from code raises the event too
    EXPECT_EQ(heard(), "b- a+ ");
    Find("a").SetIsOn(true);
    EXPECT_EQ(heard(), "");
    ToggleGroup& group = *Scenes::FindObject("choice")->Get<ToggleGroup>();
    // Code may leave the group without a choice, which a tap on the last toggle cannot.
    group.SwitchAllOff();
    EXPECT_EQ(heard(), "a- ");
    EXPECT_FALSE(group.IsAnyOn());
}

} // namespace
