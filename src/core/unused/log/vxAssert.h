#pragma once

#include "core/Platform.h"

#include <functional>

namespace Zephrun {

// Assertions for development builds. A callback can intercept failures, for example to collect them
// in a tool.
class vxAssert {
public:
    // The callback returns false to suppress the error report.
    using OnConditionFailed = std::function<bool(std::string_view failureMessage, const Entity* owner)>;

    // Pass null to remove the callback.
    static void SetConditionalDelegate(OnConditionFailed conditionalDelegate);
    static void True(bool conditionalTest, std::string_view failureMessage, const Entity* owner = nullptr);

private:
    static inline OnConditionFailed s_onConditionFailed;
};

} // namespace Zephrun
