#include "platform/objects/EventList.h"

#include <gtest/gtest.h>

namespace {

using namespace platform;

struct Hearer {
    void First() {
        Heard += "1";
        std::exchange(Change, [] {})();
    }
    void Second() { Heard += "2"; }
    void Third() { Heard += "3"; }

    std::string Heard;
    std::function<void()> Change = [] {}; // at the first raise
};

TEST(EventLists, SurviveWhatTheirListenersDoToThem) {
    Hearer hearer;
    EventList list, taken;
    const std::pair<const char*, std::function<void()>> cases[] = {
        {"12|123", [&] { list.Add(&hearer, &Hearer::Third); }},
        {"1|1", [&] { list.Remove(&hearer, &Hearer::Second); }},
        {"12|21",
         [&] {
             list.Remove(&hearer, &Hearer::First);
             list.Add(&hearer, &Hearer::First);
         }},
        {"1|", [&] { list.RemoveAll(); }},
        {"1122|12", [&] { list.Raise(); }},
        {"1|23",
         [&] {
             taken = std::move(list);
             list.Add(&hearer, &Hearer::Second);
             list.Add(&hearer, &Hearer::Third);
         }},
    };
    for (const auto& [expected, change] : cases) {
        hearer = {"", change};
        list.RemoveAll();
        list.Add(&hearer, &Hearer::First);
        list.Add(&hearer, &Hearer::Second);
        list.Raise();
        hearer.Heard += "|";
        list.Raise();
        EXPECT_EQ(hearer.Heard, expected);
    }
    taken.Remove(&hearer, &Hearer::First);
    EXPECT_FALSE(taken.IsEmpty());
    taken.Remove(&hearer, &Hearer::Second);
    EXPECT_TRUE(taken.IsEmpty());
}

} // namespace
