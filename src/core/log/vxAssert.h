#pragma once

#include "core/Platform.h"

#include <functional>

namespace Zephrun {

// Assertions of development builds whose failures somebody can take over, as a tool that collects them does.
class vxAssert {
public:
    // False when the failure needs no report.
    using OnConditionFailed = std::function<bool(std::string_view failureMessage, const Entity* owner)>;

    // None takes it away again.
    static void SetConditionalDelegate(OnConditionFailed conditionalDelegate);
    static void True(bool conditionalTest, std::string_view failureMessage, const Entity* owner = nullptr);

private:
    static inline OnConditionFailed s_onConditionFailed;
};

} // namespace Zephrun
