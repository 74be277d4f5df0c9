#pragma once

#include "platform/objects/Component.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLanguageState.h"

namespace Zephrun {

class PQLiveStrings;
class PQStrings;

// Loads the table of the current language and looks texts up in it.
class PQLanguageStrings : public platform::Component {
    REFLECTED
public:
    using Language = PQLanguageState::Language;

    // The first attempt to load a table is over, however it went.
    static bool IsLoaded();

    // None while there is no table.
    std::optional<std::string> GetString(std::string_view identifier) const;
    std::optional<std::string> GetString(LanguageStringIdentifier identifier) const;

    // For the loaded table; without one they are forgotten. None takes them away.
    void SetLiveStrings(std::shared_ptr<const PQLiveStrings> liveStrings);

    const std::string& StringFile() const { return m_stringFile; }
    void LoadStringsFile(std::string_view file, Language language);
    void LoadAllStringFiles(Language language) { LoadStringsFile(m_stringFile, language); }
    void ReloadAll();
    void ResetAll() { m_pqStrings = nullptr; }
    // The server's tests have changed fields of the table.
    void OverridesAppliedHandler();

protected:
    void OnStart() override;

private:
    std::string m_stringFile = "Strings";
    std::shared_ptr<PQStrings> m_pqStrings;
};

} // namespace Zephrun
