#include "core/values/RangeProperty.h"

namespace Zephrun {

DESCRIBE_RECORD(RangeProperty, Min, Max)

} // namespace Zephrun
