#pragma once

#include "platform/objects/Scene.h"
#include "platform/text/Format.h"
#include "shell/text/LanguageStringIdentifier.h"

namespace Zephrun {

class PQLanguageState;
class PQLanguageStrings;
class PQLanguageUtilities;

// Where all code reaches the language's components, which register themselves when they begin. None before.
class PQLanguage {
public:
    static PQLanguageState* State();
    static PQLanguageStrings* Strings();
    static PQLanguageUtilities* Utilities();
    static void SetState(PQLanguageState* state);
    static void SetStrings(PQLanguageStrings* strings);
    static void SetUtilities(PQLanguageUtilities* utilities);

    // The text as a player reads it; empty while there is no table.
    static std::string GetText(LanguageStringIdentifier identifier);

    // Looks on the object that holds the language's components first.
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
