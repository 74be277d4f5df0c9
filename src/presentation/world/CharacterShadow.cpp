#include "presentation/world/CharacterShadow.h"

#include "platform/world/Camera.h"
#include "platform/world/MeshRenderer.h"
#include "runner/character/Character.h"

namespace Zephrun {

DESCRIBE(CharacterShadow, Component, m_shadowBias, m_character)

void CharacterShadow::OnStart() {
    for (MeshRenderer* renderer : Owner().GetAllInSubtree<MeshRenderer>(Object::Include::Inactive)) {
        m_renderers.push_back(renderer);
    }
}

void CharacterShadow::EnableRenderer(bool value) {
    if (std::exchange(m_renderShadow, value) == value) return;
    for (const Ref<MeshRenderer>& renderer : m_renderers) renderer->SetEnabled(value);
}

void CharacterShadow::OnLate() {
    const TrackRunner* runner = m_character ? m_character->TrackRunner() : nullptr;
    if (!runner) return;
    if (!m_camera) m_camera = Camera::Main();
    if (!m_camera) return;
    // During the jump to the rails, the runner is already up there and the character is not yet above them.
    const bool hasGround =
        !runner->isOverGap() && !m_character->MainTrackMovementController().IsSpringJumpingToRails();
    EnableRenderer(hasGround && !m_character->Hibernate());

    const Object* model = m_character->RenderableObject();
    glm::vec3 ground = model ? model->Position() : m_character->CurrentPosition();
    // The model is interpolated and lags behind the runner, so on a slope the track's height differs there.
    const glm::vec3 up = runner->Up();
    if (up.y > 0) ground.y -= glm::dot(ground - runner->Position(), up) / up.y;

    const glm::vec3 toCamera = m_camera->Owner().Position() - ground;
    if (toCamera != glm::vec3(0)) ground += glm::normalize(toCamera) * m_shadowBias;
    Owner().SetPose(ground, runner->Orientation());
}

} // namespace Zephrun
