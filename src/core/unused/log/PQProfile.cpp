#include "core/unused/log/PQProfile.h"

#include "core/log/PQOutput.h"
#include "platform/objects/ClockReading.h"

#include <vector>

namespace Zephrun {

namespace {

std::vector<platform::TimeSpan> s_profileTimeStack; // start times of the open sections

} // namespace

void PQProfile::Begin(std::string_view message) {
    if (!PQOutput::IsDevelopmentBuild()) return;
    if (!message.empty()) PQOutput::Log(message);
    s_profileTimeStack.push_back(platform::ClockReading::MachineUptime());
}

void PQProfile::End(std::string_view message) {
    if (!PQOutput::IsDevelopmentBuild()) return;
    if (s_profileTimeStack.empty()) return PQOutput::LogFormat("[stack mismatch] - {0}", message);
    const std::chrono::duration<float> time =
        platform::ClockReading::MachineUptime() - s_profileTimeStack.back();
    s_profileTimeStack.pop_back();
    PQOutput::LogFormat("[{0}s] - {1}", time.count(), message);
}

} // namespace Zephrun
