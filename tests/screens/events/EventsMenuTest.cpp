#include "tests/GameTest.h"

using namespace Zephrun;

TEST_F(GameTest, PhotographTheEvents) {
    OfferEvents();
    Start();
    TapAndWait("start");
    RunFor(1);
    Photograph("build/ev_landing.png");
    TapAndWait("events");
    RunFor(1.5);
    std::cout << ScreenText() << "\n";
    Photograph("build/ev_list.png");
    Swipe(Direction::Up);
    RunFor(1.5);
    Photograph("build/ev_list2.png");
}
