/*
 * Describes the bounds of both range records to the reflection system.
 */
#include "core/values/RangeProperty.h"

namespace Zephrun {

DESCRIBE_RECORD(RangeProperty, Min, Max)
DESCRIBE_RECORD(RangePropertyInt, Min, Max)

} // namespace Zephrun
