#include "presentation/tutorial/FTUEHelper.h"

namespace Zephrun {

DESCRIBE(FTUEHelper, Component)

} // namespace Zephrun
