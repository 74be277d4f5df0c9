/*
 * Quits the game before reading its log, and runs the same timed loop twice, counting the
 * allocations of the second pass.
 */
#include "tests/GameTest.h"

#include "platform/drawing/pictures/Workers.h"
#include "platform/interface/CanvasPainter.h"
#include "tests/AllocationCount.h"

using namespace platform;

GameTest::~GameTest() {
    Stop(); // quitting may log errors too
    for (const std::string& error : TakeErrors()) ADD_FAILURE() << "unexpected in the log: " << error;
}

int GameTest::CountAllocations(double seconds) {
    CanvasPainter painter;
    const auto runAndPaint = [&] {
        // The end is set once; the last frame may overrun it, and zero seconds run none.
        for (const double end = Time::Real() + seconds; Time::Real() < end;) {
            RunFrame();
            painter.Paint();
            Workers::Get().Wait();
        }
    };
    runAndPaint();
    const AllocationCount allocations;
    runAndPaint();
    return allocations.SinceStart();
}
