#include "runner/collision/Invincibility.h"

#include "platform/world/MeshRenderer.h"
#include "runner/character/Character.h"
#include "runner/character/CharacterDefaultParameters.h"

namespace Zephrun {

DESCRIBE_RECORD(InvincibilityParameters, m_invincibleTimer)
DESCRIBE(InvincibilityParametersOverride, Component, m_invincibilityParameters)
DESCRIBE_RECORD(Invincibility, m_playerMesh)

void Invincibility::Initialise(Character& character) {
    m_parameters = &CharacterDefaultParameters::Select(
        character.Owner(), &InvincibilityParametersOverride::m_invincibilityParameters,
        &CharacterDefaultParameters::m_invincibilityParameters);
    if (!m_playerMesh) m_playerMesh = character.RenderableObject();
    if (!m_playerMesh) return;
    for (MeshRenderer* renderer : m_playerMesh->GetAllInSubtree<MeshRenderer>(Object::Include::Inactive)) {
        if (renderer->IsEnabled()) m_renderers.push_back(renderer);
    }
}

void Invincibility::Update(float timeDelta) {
    if (!Invincible()) return;
    m_invincibleTimer += timeDelta;
    if (m_invincibleTimer >= m_parameters->m_invincibleTimer)
        Reset();
    else
        UpdateFlash(timeDelta);
}

void Invincibility::Reset() {
    m_invincibleTimer = 0;
    m_flashTimer = 0;
    JustRespawned = false;
    SetPlayerHidden(false);
    m_flags.Clear();
}

void Invincibility::SetInvincible(bool invincible) {
    if (invincible)
        m_flags.Set(InvincibleFlag, true);
    else
        Reset();
}

void Invincibility::UpdateFlash(float timeDelta) {
    if (timeDelta == 0) return SetPlayerHidden(false); // the game is paused
    // After a revive, the runner is first seen when the white flash clears.
    constexpr float unhiddenAfterRevive = 0.5f;
    if (JustRespawned && m_invincibleTimer < unhiddenAfterRevive) return;
    constexpr float flashInterval = 0.1f;
    m_flashTimer += timeDelta;
    if (m_flashTimer < flashInterval) return;
    m_flashTimer = 0;
    SetPlayerHidden(!m_flags.IsSet(PlayerHidden));
}

void Invincibility::SetPlayerHidden(bool hidden) {
    m_flags.Set(PlayerHidden, hidden);
    for (const Ref<MeshRenderer>& renderer : m_renderers) {
        if (renderer) renderer->SetEnabled(!hidden);
    }
}

} // namespace Zephrun
