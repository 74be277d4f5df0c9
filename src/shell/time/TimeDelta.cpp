#include "shell/time/TimeDelta.h"

#include "platform/objects/Time.h"
#include "shell/time/TimeScaler.h"

namespace Zephrun {

DESCRIBE(TimeDelta, Component)

float TimeDelta::Delta() { return Time::Delta(); }
float TimeDelta::Fixed() { return Time::StepLength(); }

void TimeDelta::OnStart() { Engine::State<Timing>() = {0, Time::Real()}; }

void TimeDelta::OnFrame() {
    const double now = Time::Real();
    const auto passed = static_cast<float>(now - Engine::State<Timing>().PreviousTime);
    Engine::State<Timing>() = {std::clamp(passed * TimeScaler::System(), 0.0f, s_maximumTimeStep), now};
}

} // namespace Zephrun
