#pragma once

#include "platform/objects/Scene.h"
#include "platform/text/Format.h"
#include "shell/text/LanguageStringIdentifierFwd.h"

namespace Zephrun {

class PQLanguageState;
class PQLanguageStrings;
class PQLanguageUtilities;

// Global access to the language components. Each one registers itself when it is created or started; until
// then its getter returns null.
class PQLanguage {
public:
    static PQLanguageState* State();
    static PQLanguageStrings* Strings();
    static PQLanguageUtilities* Utilities();
    static void SetState(PQLanguageState* state);
    static void SetStrings(PQLanguageStrings* strings);
    static void SetUtilities(PQLanguageUtilities* utilities);

    // Returns the localised text, or an empty string if no language table is loaded.
    static std::string GetText(LanguageStringIdentifier identifier);
    static std::string GetTextByName(std::string_view identifier);

    // Finds a component. Checks the object of the previous match first, then searches all scenes.
    template <class T>
    static T* FindLanguageBehaviour() {
        platform::Object* known = LanguageObject().Get();
        T* found = known ? known->Get<T>() : nullptr;
        if (!found) found = platform::Scenes::FindFirst<T>();
        if (found) LanguageObject() = &found->Owner();
        return found;
    }

private:
    static platform::Ref<platform::Object>& LanguageObject();
};

} // namespace Zephrun
