#include "shell/text/PQLocalisedMultiString.h"

#include "platform/interface/Text.h"
#include "platform/objects/Object.h"
#include "platform/objects/Random.h"
#include "shell/text/PQLanguage.h"
#include "shell/text/PQLanguageStrings.h"

namespace Zephrun {

DESCRIBE(PQLocalisedMultiString, Component, UpdateString, m_stringIDs)

void PQLocalisedMultiString::UpdateString() {
    Text* label = Get<Text>();
    if (!label) return;
    label->text.clear();
    if (m_stringIDs.empty() || !PQLanguageStrings::IsLoaded()) return;
    label->text = PQLanguage::GetText(m_stringIDs[Random::Range(0, static_cast<int>(m_stringIDs.size()))]);
    m_stringSet = true;
}

} // namespace Zephrun
