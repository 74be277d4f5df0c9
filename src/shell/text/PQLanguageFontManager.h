#pragma once

#include "core/systems/MonoSingleton.h"

namespace Zephrun {

// Names the fonts that the language's texts are made for. Labels take theirs from the device.
class PQLanguageFontManager : public MonoSingleton<PQLanguageFontManager> {
    REFLECTED
private:
    std::vector<std::string> m_baseFonts;
};

} // namespace Zephrun
