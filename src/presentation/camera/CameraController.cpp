#include "presentation/camera/CameraController.h"

#include "core/events/PQEventDispatch.h"
#include "platform/objects/Object.h"
#include "presentation/camera/CameraProxy.h"
#include "presentation/camera/transitions/CameraTransition.h"
#include "runner/character/Team.h"

namespace Zephrun {
namespace {

// From his feet. The camera looks over whatever is lower, such as an enemy, and sees him behind it.
constexpr glm::vec3 RunnerHead(0, 1.5f, 0);

std::optional<glm::vec3> FindRunnerPosition() {
    const Character* character = Team::RunningCharacter();
    if (!character) return {};
    glm::vec3 position = character->CurrentPosition();
    // The camera does not follow the runner down into a gap, so a revive must not lift it either.
    const TrackRunner* track = character->TrackRunner();
    if (track && track->GetCurrentTrack() && track->TrackType() == Track::Type::Main &&
        !character->isOnGrapplex())
        position.y = std::max(position.y, track->getLowestTrackerPosition().y);
    return position;
}

} // namespace

DESCRIBE(CameraController, Component, m_mainCamera, m_proxy, Event_ResetToOrigin)

void CameraController::OnCreate() {
    s_instance = this;
    if (m_mainCamera) m_mainCamera->SetEnabled(false);
    PQEventDispatch::RegisterInterest(EventNames::ResetToOrigin, this);
}

Camera* CameraController::FindMainCamera() { return s_instance ? s_instance->MainCamera() : Camera::Main(); }

CameraProxy* CameraController::MainProxy() const { return m_proxy.Get(); }

void CameraController::SetCameraEnabled(bool enabled) {
    if (s_instance) s_instance->m_cameraEnabled = enabled;
}

void CameraController::setProxy(CameraProxy* proxy, CameraTransition* transition) {
    m_proxy = proxy;
    setSecondaryProxy(nullptr, 0);
    m_cameraTransition = proxy && m_mainCamera ? transition : nullptr;
    if (!m_cameraTransition) return;
    CatchUpWithRunner();
    m_cameraTransition->Prepare(*m_mainCamera, *proxy);
}

// The proxies have already moved with the runner in this frame, but the camera has not. A transition from its
// old position would stall it for one frame.
void CameraController::CatchUpWithRunner() {
    const std::optional<glm::vec3> previous = std::exchange(m_runnerPosition, FindRunnerPosition());
    if (previous && m_runnerPosition) Owner().SetPosition(Owner().Position() + *m_runnerPosition - *previous);
}

void CameraController::setSecondaryProxy(CameraProxy* proxy, float initialWeight) {
    m_secondaryProxy = proxy;
    m_secondaryProxyWeight = initialWeight;
}

bool CameraController::isCameraTransitioning() const {
    return !m_cameraTransition || m_cameraTransition->TransitionInProgress();
}

void CameraController::OnLate() {
    if (m_mainCamera) m_mainCamera->SetEnabled(m_cameraEnabled);
    if (!m_proxy) return;

    LightweightTransform pose(m_proxy->Owner());
    if (m_secondaryProxy) {
        pose = LightweightTransform::Lerp(pose, LightweightTransform(m_secondaryProxy->Owner()),
                                          m_secondaryProxyWeight);
    }
    if (m_cameraTransition)
        pose = m_cameraTransition->ProcessTransformTransition(LightweightTransform(Owner()), pose);
    pose.ApplyTo(Owner());
    m_runnerPosition = FindRunnerPosition();

    if (!m_mainCamera) return;
    if (m_runnerPosition) m_mainCamera->subject = *m_runnerPosition + RunnerHead;
    const float target = m_proxy->getFieldOfView();
    m_mainCamera->fieldOfView =
        m_cameraTransition ? m_cameraTransition->ProcessFOVTransition(m_mainCamera->fieldOfView, target)
                           : target;
}

void CameraController::Event_ResetToOrigin(const glm::mat4& resetTransform) {
    LightweightTransform(resetTransform * Owner().ToWorld()).ApplyTo(Owner());
    if (m_runnerPosition) m_runnerPosition = resetTransform * glm::vec4(*m_runnerPosition, 1);
    if (m_mainCamera) m_mainCamera->subject = resetTransform * glm::vec4(m_mainCamera->subject, 1);
    if (m_cameraTransition) m_cameraTransition->ResetToOrigin(resetTransform);
}

} // namespace Zephrun
