#include "platform/objects/EventList.h"

#include <gtest/gtest.h>

namespace {

using namespace platform;

struct Listener {
    void First() {
        Calls += "1";
        std::exchange(Change, [] {})();
    }
    void Second() { Calls += "2"; }
    void Third() { Calls += "3"; }

    std::string Calls;
    std::function<void()> Change = [] {}; // runs during the first raise only
};

TEST(EventLists, CanBeModifiedDuringARaise) {
    Listener listener;
    EventList list, taken;
    const std::pair<const char*, std::function<void()>> cases[] = {
        {"12|123", [&] { list.Add(&listener, &Listener::Third); }},
        {"1|1", [&] { list.Remove(&listener, &Listener::Second); }},
        {"12|21",
         [&] {
             list.Remove(&listener, &Listener::First);
             list.Add(&listener, &Listener::First);
         }},
        {"1|", [&] { list.RemoveAll(); }},
        {"1122|12", [&] { list.Raise(); }},
        {"1|23",
         [&] {
             taken = std::move(list);
             list.Add(&listener, &Listener::Second);
             list.Add(&listener, &Listener::Third);
         }},
    };
    for (const auto& [expected, change] : cases) {
        listener = {"", change};
        list.RemoveAll();
        list.Add(&listener, &Listener::First);
        list.Add(&listener, &Listener::Second);
        list.Raise();
        listener.Calls += "|";
        list.Raise();
        EXPECT_EQ(listener.Calls, expected);
    }
    taken.Remove(&listener, &Listener::First);
    EXPECT_FALSE(taken.IsEmpty());
    taken.Remove(&listener, &Listener::Second);
    EXPECT_TRUE(taken.IsEmpty());
}

} // namespace
