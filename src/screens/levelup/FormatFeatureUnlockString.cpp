#include "screens/levelup/FormatFeatureUnlockString.h"

#include "platform/interface/Text.h"
#include "profile/ladder/FeatureUnlockManager.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLanguage.h"

namespace Zephrun {

DESCRIBE(FormatFeatureUnlockString, Component, m_targetString, m_sourceStringID, m_featureName)

void FormatFeatureUnlockString::OnEnable() {
    Component::OnEnable();
    if (!m_targetString) return;
    const int32_t level = FeatureUnlockManager::GetFeatureUnlockLevelByName(m_featureName) + 1;
    m_targetString->text = Format(PQLanguage::GetText(m_sourceStringID), level);
}

} // namespace Zephrun
