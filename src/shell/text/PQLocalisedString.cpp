#include "shell/text/PQLocalisedString.h"

#include "platform/interface/Text.h"
#include "platform/objects/Object.h"
#include "shell/text/PQLanguage.h"

namespace Zephrun {

DESCRIBE(PQLocalisedString, Component, StringID, SetStringID, (UpdateString, LanguageStringIdentifier),
         m_stringID)

void PQLocalisedString::OnStart() {
    CacheTarget();
    UpdateTarget(State::Start);
}

void PQLocalisedString::UpdateString(LanguageStringIdentifier identifier) {
    m_stringID = identifier;
    CacheTarget();
    UpdateTarget(State::Start);
}

void PQLocalisedString::UpdateTarget(State state) {
    if (state == State::Update && m_stringID == m_oldStringID) return;
    Show(m_args ? m_args(Text()) : Text());
    m_oldStringID = m_stringID;
}

std::string PQLocalisedString::Text() const { return PQLanguage::GetText(m_stringID); }

void PQLocalisedString::CacheTarget() {
    if (!TargetLabel) TargetLabel = Get<platform::Text>();
}

void PQLocalisedString::Show(const std::string& text) {
    if (TargetLabel) TargetLabel->text = text;
}

} // namespace Zephrun
