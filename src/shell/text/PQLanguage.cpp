#include "shell/text/PQLanguage.h"

#include "platform/objects/Engine.h"
#include "shell/text/PQLanguageState.h"
#include "shell/text/PQLanguageStrings.h"
#include "shell/text/PQLanguageUtilities.h"

namespace Zephrun {
namespace {

struct LanguageComponents {
    platform::Ref<PQLanguageState> State;
    platform::Ref<PQLanguageStrings> Strings;
    platform::Ref<PQLanguageUtilities> Utilities;
    platform::Ref<platform::Object> Object;
};

LanguageComponents& Components() { return platform::Engine::State<LanguageComponents>(); }

} // namespace

PQLanguageState* PQLanguage::State() { return Components().State.Get(); }
PQLanguageStrings* PQLanguage::Strings() { return Components().Strings.Get(); }
PQLanguageUtilities* PQLanguage::Utilities() { return Components().Utilities.Get(); }
void PQLanguage::SetState(PQLanguageState* state) { Components().State = state; }
void PQLanguage::SetStrings(PQLanguageStrings* strings) { Components().Strings = strings; }
void PQLanguage::SetUtilities(PQLanguageUtilities* utilities) { Components().Utilities = utilities; }
platform::Ref<platform::Object>& PQLanguage::LanguageObject() { return Components().Object; }

std::string PQLanguage::GetTextByName(std::string_view identifier) {
    return Strings() ? Strings()->GetString(identifier).value_or("") : std::string();
}

std::string PQLanguage::GetText(LanguageStringIdentifier identifier) {
    const PQLanguageStrings* strings = Strings();
    return strings ? strings->GetString(identifier).value_or("") : std::string();
}

} // namespace Zephrun
