#include "shell/text/CorvaneEnumExtensions.h"

#include "platform/reflection/Enumeration.h"
#include "platform/text/Format.h"

namespace Zephrun {

std::string CorvaneEnumExtensions::GetString(LanguageStringIdentifier identifier) {
    const std::string_view name = platform::EnumName(identifier);
    return name.empty() ? platform::Format("0x{0:X8}", static_cast<uint32_t>(identifier)) : std::string(name);
}

} // namespace Zephrun
