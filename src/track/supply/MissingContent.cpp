/*
 * Keeps reported messages in a set in the engine state, and logs only when an insertion finds a
 * new one.
 */
#include "track/supply/MissingContent.h"

#include "core/log/PQOutput.h"
#include "platform/objects/Engine.h"

#include <set>

namespace Zephrun {

void ReportMissingContent(const std::string& message) {
    struct Reported {
        std::set<std::string> Messages;
    };
    if (Engine::State<Reported>().Messages.insert(message).second) PQOutput::LogError(message);
}

} // namespace Zephrun
