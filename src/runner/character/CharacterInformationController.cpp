#include "runner/character/CharacterInformationController.h"

namespace Zephrun {

DESCRIBE(CharacterInformationController, MonoSingleton<CharacterInformationController>,
         m_characterInfoDictionary)

} // namespace Zephrun
