#pragma once

#include "core/systems/MonoSingleton.h"

namespace Zephrun {

// Lists the fonts that the language's texts are designed for. Labels do not use it; they use system fonts.
class PQLanguageFontManager : public MonoSingleton<PQLanguageFontManager> {
    REFLECTED
private:
    std::vector<std::string> m_baseFonts;
};

} // namespace Zephrun
