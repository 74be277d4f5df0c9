#pragma once

#include "core/Platform.h"
#include "shell/text/LanguageStringIdentifierFwd.h"

#include <string>

namespace platform {
class Text;
}

namespace Zephrun {

// Tells the player at which level a feature opens, or that it only waits for the server. It updates the text
// each time it is enabled.
class FormatFeatureUnlockString : public Component {
    REFLECTED
protected:
    void OnEnable() override;

private:
    Ref<platform::Text> m_targetString;
    LanguageStringIdentifier m_sourceStringID{}; // with a placeholder for the level
    std::string m_featureName;                   // an unknown feature has level 0
};

} // namespace Zephrun
