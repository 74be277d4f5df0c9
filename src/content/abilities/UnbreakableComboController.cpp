#include "content/abilities/UnbreakableComboController.h"

namespace Zephrun {

DESCRIBE(UnbreakableComboController, MonoSingleton<UnbreakableComboController>, m_characterSetups)

void UnbreakableComboController::UpdateStrings(const PQLanguageStrings& languageStrings) {
    for (AbilitySetup& setup : m_characterSetups) setup.UpdateStrings(languageStrings);
}

} // namespace Zephrun
