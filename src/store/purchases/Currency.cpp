#include "store/purchases/Currency.h"

namespace Zephrun {

DESCRIBE(Currency, MonoSingleton<Currency>)

} // namespace Zephrun
