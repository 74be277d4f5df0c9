#include "core/events/FastAction.h"

#include "platform/objects/Object.h"
#include "tests/platform/EngineTest.h"

namespace {

using namespace Zephrun;

FastAction<const std::string&> s_action;
std::string s_actionCalls;

class ActionListener : public Component {
    REFLECTED
public:
    std::function<void()> m_callback = [] {};
    void OnCall(const std::string& text) {
        s_actionCalls += Name() + text;
        const auto callback = m_callback; // copied because the callback may replace itself
        callback();
    }
};
DESCRIBE(ActionListener, Component)

class FastActions : public EngineTest {
protected:
    FastActions() { s_action = {}; }

    static ActionListener& Make(std::string_view name) { return Object::Make(name).Add<ActionListener>(); }
    static std::string Invoke() {
        s_actionCalls.clear();
        s_action.Invoke(" ");
        return s_actionCalls;
    }

    ActionListener& a = Make("a");
    ActionListener& b = Make("b");
    ActionListener& c = Make("c");
};

TEST_F(FastActions, IdentifyListenersByTargetAndMethod) {
    EXPECT_EQ(Invoke(), "");
    for (ActionListener* listener : {&a, &b, &a}) s_action += {listener, &ActionListener::OnCall};
    EXPECT_EQ(Invoke(), "a b a ");
    s_action -= {&a, &ActionListener::OnCall};
    s_action -= {&c, &ActionListener::OnCall};
    EXPECT_EQ(Invoke(), "b a ");
    s_action.AddUnique({&a, &ActionListener::OnCall});
    EXPECT_EQ(s_action.GetInvocationListCount(), 2);
    Object::DestroyNow(&b.Owner());
    EXPECT_EQ(Invoke(), "a ");
    s_action.GetInvocationList().clear();
    EXPECT_EQ(Invoke(), "");
}

TEST_F(FastActions, ListenersMayChangeTheList) {
    for (ActionListener* listener : {&a, &b, &c}) s_action += {listener, &ActionListener::OnCall};
    a.m_callback = [this] { s_action -= {&a, &ActionListener::OnCall}; };
    c.m_callback = [this] {
        s_action += {&a, &ActionListener::OnCall};
        a.m_callback = c.m_callback = [] {};
    };
    EXPECT_EQ(Invoke(), "a c a ") << "b moves up into the place of a";
    EXPECT_EQ(Invoke(), "b c a ");

    s_action = {};
    s_action += {&a, &ActionListener::OnCall};
    a.m_callback = [this] {
        s_action -= {&a, &ActionListener::OnCall};
        for (ActionListener* listener : {&b, &c}) s_action += {listener, &ActionListener::OnCall};
    };
    EXPECT_EQ(Invoke(), "a ") << "the list was empty in between";
    EXPECT_EQ(Invoke(), "b c ");
}

} // namespace
