#include "core/unused/log/vxAssert.h"

#include "core/log/PQOutput.h"
#include "platform/Errors.h"
#include "platform/log/Console.h"

namespace Zephrun {

void vxAssert::SetConditionalDelegate(OnConditionFailed conditionalDelegate) {
    s_onConditionFailed = std::move(conditionalDelegate);
}

void vxAssert::True(bool conditionalTest, std::string_view failureMessage, const Entity* owner) {
    if (conditionalTest || !PQOutput::IsDevelopmentBuild()) return;
    if (s_onConditionFailed && !s_onConditionFailed(failureMessage, owner)) return;
    Console::LogException(Error(std::string(failureMessage)));
}

} // namespace Zephrun
