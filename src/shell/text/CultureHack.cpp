#include "shell/text/CultureHack.h"

#include "platform/log/Console.h"
#include "platform/text/Format.h"

#include <clocale>
#include <string>

namespace Zephrun {

void CultureHack::SwitchCulture() {
    const std::string previous = std::setlocale(LC_ALL, nullptr);
    std::setlocale(LC_ALL, "C");
    platform::Console::Log(platform::Format("Switched culture from {0} to en-US", previous));
}

} // namespace Zephrun
