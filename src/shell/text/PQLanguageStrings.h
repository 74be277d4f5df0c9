#pragma once

#include "platform/objects/Component.h"
#include "shell/text/LanguageStringIdentifierFwd.h"
#include "shell/text/PQLanguageState.h"

namespace Zephrun {

class PQLiveStrings;
class PQStrings;

// Loads the table of the current language and looks up texts in it.
class PQLanguageStrings : public platform::Component {
    REFLECTED
public:
    using Language = PQLanguageState::Language;

    // Returns true after the first attempt to load a table, even if it failed.
    static bool IsLoaded();

    // These return nullopt if no table is loaded.
    std::optional<std::string> GetString(std::string_view identifier) const;
    std::optional<std::string> GetString(LanguageStringIdentifier identifier) const;

    // Sets the server's overrides on the loaded table; null removes them. Ignored if no table is loaded.
    void SetLiveStrings(std::shared_ptr<const PQLiveStrings> liveStrings);

    const std::string& StringFile() const { return m_stringFile; }
    void LoadStringsFile(std::string_view file, Language language);
    void LoadAllStringFiles(Language language) { LoadStringsFile(m_stringFile, language); }
    void ReloadAll();
    void ResetAll() { m_pqStrings = nullptr; }
    // Rebuilds the lookup after the server's A/B tests have changed fields of the table.
    void OverridesAppliedHandler();

protected:
    void OnStart() override;

private:
    std::string m_stringFile = "Strings";
    std::shared_ptr<PQStrings> m_pqStrings;
};

} // namespace Zephrun
