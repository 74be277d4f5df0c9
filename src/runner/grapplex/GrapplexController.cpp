#include "runner/grapplex/GrapplexController.h"

#include "runner/character/Character.h"
#include "runner/character/CharacterDefaultParameters.h"

namespace Zephrun {

DESCRIBE_RECORD(GrapplexControllerParameters, m_grapplexHangingDistance, m_grapplexMinLength,
                m_grapplexLaunchTime, m_grapplexLaunchPull, m_grapplexMaxAngle)
DESCRIBE(GrapplexControllerParametersOverride, Component, m_grapplexParameters)

void GrapplexController::Initialise(Character& character, SpeedDescriptor* /*speedDescriptor*/) {
    m_parameters = CharacterDefaultParameters::Select(
        character.Owner(), &GrapplexControllerParametersOverride::m_grapplexParameters,
        &CharacterDefaultParameters::m_grapplexControllerParameters);
    Reset();
}

} // namespace Zephrun
