#include "core/events/FastAction.h"

#include "platform/objects/Object.h"
#include "tests/platform/EngineTest.h"

namespace {

using namespace Zephrun;

FastAction<const std::string&> s_action;
std::string s_calls;

class Listener : public Component {
    REFLECTED
public:
    std::function<void()> m_then = [] {};
    void OnCall(const std::string& text) {
        s_calls += Name() + text;
        const auto then = m_then; // copied because the callback may replace itself
        then();
    }
};
DESCRIBE(Listener, Component)

class FastActions : public EngineTest {
protected:
    FastActions() { s_action = {}; }

    static Listener& Make(std::string name) { return Object::Make(std::move(name)).Add<Listener>(); }
    static std::string Invoke() {
        s_calls.clear();
        s_action.Invoke(" ");
        return s_calls;
    }

    Listener& a = Make("a");
    Listener& b = Make("b");
    Listener& c = Make("c");
};

TEST_F(FastActions, IdentifyListenersByTargetAndMethod) {
    EXPECT_EQ(Invoke(), "");
    for (Listener* listener : {&a, &b, &a}) s_action += {listener, &Listener::OnCall};
    EXPECT_EQ(Invoke(), "a b a ");
    s_action -= {&a, &Listener::OnCall};
    s_action -= {&c, &Listener::OnCall};
    EXPECT_EQ(Invoke(), "b a ");
    s_action.AddUnique({&a, &Listener::OnCall});
    EXPECT_EQ(s_action.GetInvocationListCount(), 2);
    Object::DestroyNow(&b.Owner());
    EXPECT_EQ(Invoke(), "a ");
}

TEST_F(FastActions, ListenersMayChangeTheList) {
    for (Listener* listener : {&a, &b, &c}) s_action += {listener, &Listener::OnCall};
    a.m_then = [this] { s_action -= {&a, &Listener::OnCall}; };
    c.m_then = [this] {
        s_action += {&a, &Listener::OnCall};
        a.m_then = c.m_then = [] {};
    };
    EXPECT_EQ(Invoke(), "a c a ") << "b moves up into the place of a";
    EXPECT_EQ(Invoke(), "b c a ");
}

} // namespace
