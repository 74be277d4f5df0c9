#pragma once

#include "platform/data/Resources.h"
#include "platform/objects/Object.h"
#include "shell/text/PQLanguage.h"
#include "shell/text/PQLanguageStrings.h"
#include "shell/text/PQLanguageUtilities.h"
#include "tests/platform/EngineTest.h"

namespace Zephrun {

// Fixture that sets up the language components with a small test table.
class LanguageTest : public EngineTest {
protected:
    LanguageTest() { platform::Resources::AddFolder(SOURCE_FOLDER "/tests/shell/text/data"); }
    ~LanguageTest() override { platform::Resources::Reset(); }

    // The test data contains only the table "Small". Pass another name to simulate a missing table.
    void Start(std::string table) {
        platform::Object& language = platform::Object::Make("language");
        language.SetActive(false);
        language.Add<PQLanguageState>();
        Set(language.Add<PQLanguageStrings>(), "m_stringFile", table);
        language.Add<PQLanguageUtilities>();
        language.SetActive(true);
        RunFrames(1);
    }

    // Sets a reflected field, as a scene file would.
    template <class T>
    static void Set(platform::Entity& component, std::string_view field, const T& value) {
        platform::Property(component.Class(), field).Write(&component, &value);
    }
};

} // namespace Zephrun
