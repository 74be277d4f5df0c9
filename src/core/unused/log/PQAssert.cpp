#include "core/unused/log/PQAssert.h"

#include "platform/log/Console.h"
#include "platform/objects/Object.h"

namespace Zephrun {

void PQAssert::True(bool test, std::string_view message, const Object* context) {
    if (test || !PQOutput::IsDevelopmentBuild()) return;
    PQOutput::DevBreadcrumb(message);
    if (context) Console::LogError("Assert failed on object " + context->Name());
    Console::LogError(message);
}

void PQAssert::Warn(bool test, std::string_view message) {
    if (test || !PQOutput::IsDevelopmentBuild()) return;
    PQOutput::DevBreadcrumb(message);
    Console::LogWarning(message);
}

} // namespace Zephrun
