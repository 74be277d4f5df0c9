#include "core/events/PQEventDispatch.h"

#include "tests/AllocationCount.h"
#include "tests/platform/EngineTest.h"

namespace {

using namespace Zephrun;
using Priority = PQEventDispatch::Priority;

std::string s_calls;

// Records each event that it receives, prefixed with the first letter of its object's name.
class Listener : public Component {
    REFLECTED
public:
    std::function<void()> m_onNoParams;

private:
    void Write(std::initializer_list<std::string_view> texts) {
        s_calls += Name()[0];
        for (const std::string_view text : texts) s_calls.append(":").append(text);
        s_calls += ' ';
    }
    void Event_NoParams() {
        Write({});
        const auto then = m_onNoParams; // copied because the callback may replace itself
        if (then) then();
    }
    void Event_OneParams(const std::string& one) { Write({one}); }
    void Event_TwoParams(std::string one, const std::string& two) { Write({one, two}); }
    void Event_ThreeParams(const std::string& one, const std::string& two, const std::string& three) {
        Write({one, two, three});
    }
    void Event_ArrayParams(const std::string& a, const std::string& b, const std::string& c,
                           const std::string& d, const std::string& e) {
        Write({a, b, c, d, e});
    }
    void Event_WQNETLoginComplete(bool success) { Write({success ? "yes" : "no"}); }
};
DESCRIBE(Listener, Component, Event_NoParams, Event_OneParams, Event_TwoParams, Event_ThreeParams,
         Event_ArrayParams, Event_WQNETLoginComplete)

// DESCRIBE accepts only event handlers with the parameters of their event.
static_assert(HandlesItsEvent<std::string>("Event_OneParams"));
static_assert(!HandlesItsEvent<int32_t>("Event_OneParams"));
static_assert(!HandlesItsEvent<>("Event_OneParams"));
static_assert(!HandlesItsEvent<>("Event_NoSuchEvent"));
static_assert(HandlesItsEvent<int32_t>("OneParams"), "no event handler");

class EventBus : public EngineTest {
protected:
    EventBus() { s_calls.clear(); }

    static Listener& Make(std::string_view name) { return Object::Make(name).Add<Listener>(); }
    static Listener& Subscribe(std::string_view name, Priority priority = Priority::Normal) {
        Listener& listener = Make(name);
        PQEventDispatch::RegisterInterest(EventNames::NoParams, &listener, priority);
        return listener;
    }
    static std::string Raise() {
        s_calls.clear();
        PQEventDispatch::GenerateEvent(EventNames::NoParams);
        return s_calls;
    }
};

TEST_F(EventBus, PassesArgumentsToHandlers) {
    Listener& listener = Make("a");
    for (const BusEventInfo& event : EventNames::All) PQEventDispatch::RegisterInterest(event, &listener);
    PQEventDispatch::GenerateEvent(EventNames::NoParams);
    PQEventDispatch::GenerateEvent(EventNames::OneParams, "Elephant");
    PQEventDispatch::GenerateEvent(EventNames::TwoParams, "Monkey", "Apple");
    PQEventDispatch::GenerateEvent(EventNames::ThreeParams, "Car", "Bus", "Bike");
    PQEventDispatch::GenerateEvent(EventNames::ArrayParams, "a", "b", "c", "d", "e");
    PQEventDispatch::GenerateEvent(EventNames::WQNETLoginComplete, true);
    EXPECT_EQ(s_calls, "a a:Elephant a:Monkey:Apple a:Car:Bus:Bike a:a:b:c:d:e a:yes ");
}

TEST_F(EventBus, CallsByPriorityThenSubscriptionOrder) {
    Subscribe("1", Priority::Lowest);
    Subscribe("2");
    Subscribe("3", Priority::Highest);
    Subscribe("4");
    EXPECT_EQ(Raise(), "3 2 4 1 ");
    Subscribe("5", Priority::High);
    EXPECT_EQ(Raise(), "3 5 2 4 1 ");
}

TEST_F(EventBus, AppliesSubscriptionChangesAtTheNextDispatch) {
    Listener& a = Subscribe("a");
    Listener& b = Subscribe("b");
    a.m_onNoParams = [&] {
        Subscribe("c");
        PQEventDispatch::UnregisterInterest(EventNames::NoParams, &b);
        a.m_onNoParams = {};
    };
    EXPECT_EQ(Raise(), "a b ");
    EXPECT_EQ(Raise(), "a c ");
}

TEST_F(EventBus, LastSubscriptionChangeBetweenDispatchesWins) {
    Listener& a = Subscribe("a", Priority::Lowest);
    Subscribe("b");
    EXPECT_EQ(Raise(), "b a ");
    PQEventDispatch::UnregisterAllInterests(&a);
    PQEventDispatch::RegisterInterest(EventNames::NoParams, &a, Priority::Highest);
    PQEventDispatch::RegisterInterest(EventNames::NoParams, &a);
    EXPECT_EQ(Raise(), "b a ") << "it keeps its first priority";
    Listener& c = Subscribe("c");
    PQEventDispatch::UnregisterInterest(EventNames::NoParams, &c);
    EXPECT_EQ(Raise(), "b a ");
}

TEST_F(EventBus, AnExceptionStopsTheDispatch) {
    Subscribe("a");
    Subscribe("b").m_onNoParams = [] { throw InvalidOperationError("no"); };
    Listener& c = Subscribe("c");
    EXPECT_THROW(Raise(), InvalidOperationError);
    EXPECT_EQ(s_calls, "a b ");
    PQEventDispatch::UnregisterAllInterests(&c);
    EXPECT_THROW(Raise(), InvalidOperationError) << "the next raise applies changes as ever";
}

TEST_F(EventBus, AHandlerMayRaiseTheSameEvent) {
    Listener& a = Subscribe("a");
    a.m_onNoParams = [&] {
        a.m_onNoParams = {};
        Subscribe("c");
        PQEventDispatch::GenerateEvent(EventNames::NoParams);
    };
    Subscribe("b");
    EXPECT_EQ(Raise(), "a a b b ");
}

TEST_F(EventBus, SkipsDestroyedSubscribers) {
    Listener& a = Subscribe("a");
    Listener& b = Subscribe("b");
    a.m_onNoParams = [&] { Object::DestroyNow(&b.Owner()); };
    Subscribe("c");
    EXPECT_EQ(Raise(), "a c ");
    a.m_onNoParams = {};
    EXPECT_EQ(Raise(), "a c ");
}

class PlainListener : public Entity {
    REFLECTED
    void Event_NoParams() { s_calls += "plain "; }
};
DESCRIBE_ROWS(PlainListener, Event_NoParams)
const ClassInfo PlainListener::s_class("PlainListener", {}, nullptr, Described::rows);

// Its class table is made without the check of DESCRIBE.
class WrongListener : public Entity {
    REFLECTED
    void Event_OnPauseXP() { ADD_FAILURE() << "the event has one argument"; }
};
struct WrongListener::Described {
    static constexpr std::array rows{platform::RowKind<void (WrongListener::*)()>::Of(
        "Event_OnPauseXP", &platform::heldPointer<&WrongListener::Event_OnPauseXP>)};
};
const ClassInfo WrongListener::s_class("WrongListener", {}, nullptr, Described::rows);

TEST_F(EventBus, SkipsAHandlerWithAnotherParameterCount) {
    WrongListener listener;
    PQEventDispatch::RegisterInterest(EventNames::OnPauseXP, &listener);
    PQEventDispatch::GenerateEvent(EventNames::OnPauseXP, true);
}

TEST_F(EventBus, SupportsSubscribersThatAreNotComponents) {
    std::optional<PlainListener> listener(std::in_place);
    PQEventDispatch::RegisterInterest(EventNames::NoParams, &*listener);
    EXPECT_EQ(Raise(), "plain ");
    listener.reset();
    EXPECT_EQ(Raise(), "");
}

TEST_F(EventBus, RaisingAllocatesNothing) {
    Listener& a = Make("a");
    PQEventDispatch::RegisterInterest(EventNames::ThreeParams, &a);
    const std::string text = "short";
    PQEventDispatch::GenerateEvent(EventNames::ThreeParams, text, text, text);
    s_calls.clear();
    s_calls.reserve(100);
    const AllocationCount allocations;
    PQEventDispatch::GenerateEvent(EventNames::ThreeParams, text, text, text);
    EXPECT_EQ(allocations.SinceStart(), 0);
}

} // namespace
