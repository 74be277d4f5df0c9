/*
 * Fills a table at creation with the display information for the character types, indexed by each
 * type's numeric value. The component comes from the character's "_info" resource, copied under
 * the controller's own object. A type whose resource or component is missing is logged and keeps a
 * null entry, so users of the table must expect null.
 */
#include "runner/character/CharacterInformationController.h"

#include "core/log/PQOutput.h"
#include "platform/data/Resources.h"
#include "runner/character/CharacterLoader.h"

namespace Zephrun {

DESCRIBE(CharacterInformationController, MonoSingleton<CharacterInformationController>)

void CharacterInformationController::OnCreate() {
    MonoSingleton::OnCreate();
    for (std::size_t type = 0; type < m_characterInfoDictionary.size(); ++type)
        m_characterInfoDictionary[type] = LoadInformation(static_cast<CharacterDefines::Type>(type));
}

TeamSwapCharacterInformation* CharacterInformationController::LoadInformation(CharacterDefines::Type type) {
    const std::string path = CharacterLoader::ResourcePath(type) + "_info";
    const Object* source = Resources::LoadObject(path);
    auto* information = source ? source->Copy(&Owner()).Get<TeamSwapCharacterInformation>() : nullptr;
    if (!information) {
        PQOutput::LogError(
            Format("The character {0} has no TeamSwapCharacterInformation in \"{1}\"", EnumName(type), path));
    }
    return information;
}

} // namespace Zephrun
