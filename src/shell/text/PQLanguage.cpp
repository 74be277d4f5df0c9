#include "shell/text/PQLanguage.h"

#include "shell/text/PQLanguageState.h"
#include "shell/text/PQLanguageStrings.h"
#include "shell/text/PQLanguageUtilities.h"

namespace Zephrun {
namespace {

platform::Ref<PQLanguageState> s_state;
platform::Ref<PQLanguageStrings> s_strings;
platform::Ref<PQLanguageUtilities> s_utilities;

} // namespace

PQLanguageState* PQLanguage::State() { return s_state.Get(); }
PQLanguageStrings* PQLanguage::Strings() { return s_strings.Get(); }
PQLanguageUtilities* PQLanguage::Utilities() { return s_utilities.Get(); }
void PQLanguage::SetState(PQLanguageState* state) { s_state = state; }
void PQLanguage::SetStrings(PQLanguageStrings* strings) { s_strings = strings; }
void PQLanguage::SetUtilities(PQLanguageUtilities* utilities) { s_utilities = utilities; }

std::string PQLanguage::GetText(LanguageStringIdentifier identifier) {
    const PQLanguageStrings* strings = Strings();
    return strings ? strings->GetString(identifier).value_or("") : std::string();
}

} // namespace Zephrun
