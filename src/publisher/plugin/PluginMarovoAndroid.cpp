#include "publisher/plugin/PluginMarovoAndroid.h"

namespace Zephrun {

DESCRIBE(PluginMarovoAndroid, MonoSingleton<PluginMarovoAndroid>)

} // namespace Zephrun
