/*
 * Answers each call to the unsupported plugin with an error that names the current platform, sent
 * through PQOutput and so also to PQVessaCore.
 */
#include "core/log/PQOutputPlugin.h"

#include "core/log/PQOutput.h"
#include "platform/device/Device.h"

namespace Zephrun {

namespace {

void LogUnsupported() {
    PQOutput::LogError(
        platform::Format("Native logging is not supported in platform {0}.", platform::Device::Platform()));
}

} // namespace

void PQOutputPluginUnsupported::InternalSetDevelopmentBuild(bool) { LogUnsupported(); }
void PQOutputPluginUnsupported::InternalTestNativeLogError() { LogUnsupported(); }

} // namespace Zephrun
