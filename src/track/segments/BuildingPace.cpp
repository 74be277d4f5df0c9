#include "track/segments/BuildingPace.h"

#include "core/Platform.h"
#include "platform/objects/Engine.h"

namespace Zephrun {

bool BuildingPace::FillsFrame() {
    struct Work {
        std::uint64_t Frame = 0;
        long Done = 0;
    };
    Work& work = Engine::State<Work>();
    if (work.Frame != Time::Frame()) work = {Time::Frame(), 0};
    return ++work.Done >= std::lround(Time::Delta() / Time::StepLength());
}

} // namespace Zephrun
