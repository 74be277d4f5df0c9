/*
 * Counts units of building work per frame against the number of physics steps that the frame
 * covers.
 */
#include "track/segments/BuildingPace.h"

#include "core/Platform.h"
#include "platform/objects/Engine.h"

namespace Zephrun {

bool BuildingPace::SpendBudget() {
    struct FrameBudget {
        std::uint64_t Frame = 0;
        long Done = 0;
    };
    FrameBudget& work = Engine::State<FrameBudget>();
    if (work.Frame != Time::Frame()) work = {Time::Frame(), 0};
    // With 0.01 s steps, a frame of 0.04 s allows 4 units, so the fourth call returns true.
    return ++work.Done >= std::lround(Time::Delta() / Time::StepLength());
}

} // namespace Zephrun
