#include "core/unused/components/OpenURL.h"

#include "platform/device/Device.h"

namespace Zephrun {

DESCRIBE(OpenURL, Component, url, LaunchLink)

void OpenURL::LaunchLink() { Device::OpenLink(url); }

} // namespace Zephrun
