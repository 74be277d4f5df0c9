#include "core/unused/motion/SpeedGraphExaminer.h"

#include "platform/files/Files.h"
#include "platform/text/Format.h"

namespace Zephrun {

DESCRIBE(SpeedGraphExaminer, Component, m_speedDescriptor, LogOutGraph)

void SpeedGraphExaminer::LogOutGraph() {
    if (!m_speedDescriptor) return;
    std::string graph = "Time,Speed\n";
    const float end = m_speedDescriptor->GetMaxProgress();
    for (float progress = 0; progress <= end; progress += 0.5f) {
        graph += Format("{0},{1}\n", progress, m_speedDescriptor->GetSpeedAtProgress(progress));
    }
    Files::WriteWhole(Files::DataFolder() + "/SpeedGraphLog.csv", graph);
}

} // namespace Zephrun
