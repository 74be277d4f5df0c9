#include "shell/text/PQLanguageStrings.h"

#include "platform/data/Resources.h"
#include "platform/objects/Engine.h"
#include "platform/text/Format.h"
#include "server/abtests/ABTesting.h"
#include "shell/text/PQLanguage.h"
#include "shell/text/PQStrings.h"

namespace Zephrun {

DESCRIBE(PQLanguageStrings, platform::Component, m_stringFile)

namespace {

struct LoadState {
    bool IsLoaded = false;
};

} // namespace

bool PQLanguageStrings::IsLoaded() { return platform::Engine::State<LoadState>().IsLoaded; }

void PQLanguageStrings::OnStart() {
    Component::OnStart();
    PQLanguage::SetStrings(this);
    ABTesting::OnOverridesApplied().AddUnique({this, &PQLanguageStrings::OverridesAppliedHandler});
    LoadAllStringFiles(PQLanguageState::CurrentLanguage());
}

void PQLanguageStrings::LoadStringsFile(std::string_view file, Language language) {
    const std::string path = platform::Format("Language Strings/{0}_{1}", file, platform::EnumName(language));
    if (std::shared_ptr<PQStrings> loaded = platform::Resources::Load<PQStrings>(path)) {
        m_pqStrings = std::move(loaded);
        m_pqStrings->GenerateStringLookUp(false);
    }
    platform::Engine::State<LoadState>().IsLoaded = true;
}

void PQLanguageStrings::ReloadAll() {
    ResetAll();
    LoadAllStringFiles(PQLanguageState::CurrentLanguage());
}

std::optional<std::string> PQLanguageStrings::GetString(std::string_view identifier) const {
    return m_pqStrings ? std::optional(m_pqStrings->GetString(identifier)) : std::nullopt;
}

std::optional<std::string> PQLanguageStrings::GetString(LanguageStringIdentifier identifier) const {
    return m_pqStrings ? std::optional(m_pqStrings->GetString(identifier)) : std::nullopt;
}

void PQLanguageStrings::SetLiveStrings(std::shared_ptr<const PQLiveStrings> liveStrings) {
    if (m_pqStrings) m_pqStrings->SetLiveStrings(std::move(liveStrings));
}

void PQLanguageStrings::OverridesAppliedHandler() {
    if (m_pqStrings) m_pqStrings->GenerateStringLookUp(true);
}

} // namespace Zephrun
