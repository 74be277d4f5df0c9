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
    const int32_t level = FeatureUnlockManager::GetFeatureUnlockLevelByName(m_featureName);
    const UnlockableFeature* feature = FeatureUnlockManager::GetFeatureUnlockForLevel(level);
    m_targetString->text = feature && FTUEManager::IsPhaseWaitingForServer(feature->m_FTUEPhaseToTrigger)
                               ? PQLanguage::GetText(LanguageStringIdentifier::NO_INTERNET_TITLE)
                               : Format(PQLanguage::GetText(m_sourceStringID), level + 1);
}

} // namespace Zephrun
