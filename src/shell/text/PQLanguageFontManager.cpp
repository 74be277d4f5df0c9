#include "shell/text/PQLanguageFontManager.h"

namespace Zephrun {

DESCRIBE(PQLanguageFontManager, MonoSingleton<PQLanguageFontManager>, m_baseFonts)

} // namespace Zephrun
