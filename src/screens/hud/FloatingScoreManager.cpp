/*
 * Shows the points for destroyed enemies at the runner's place on the overlay canvas. OnFrame
 * looks for a runner until there is one, and OnLate projects its position into m_sourceOrigin.
 * ShowScore passes the points and the runner's lane to ShowEnemyScore, which adds them to the last
 * label or starts the next one at that origin.
 */
#include "screens/hud/FloatingScoreManager.h"

#include "core/events/PQEventDispatch.h"
#include "platform/interface/Canvas.h"
#include "presentation/camera/CameraController.h"
#include "runner/character/Character.h"
#include "runner/character/Team.h"
#include "screens/hud/FloatingScoreLabel.h"
#include "shell/EventNames.h"

namespace Zephrun {

DESCRIBE(FloatingScoreManager, MonoSingleton<FloatingScoreManager>, Event_StartRunning, Event_ExitTunnel,
         m_canvas, m_floatingScoreLabels, m_enemyColor, m_ringColor, m_orbColor)

void FloatingScoreManager::OnStart() {
    PQEventDispatch::RegisterInterest(EventNames::StartRunning, this);
    PQEventDispatch::RegisterInterest(EventNames::ExitTunnel, this);
}

void FloatingScoreManager::OnFrame() {
    if (!m_ingameOrigin) FollowRunner();
}

void FloatingScoreManager::OnLate() { m_sourceOrigin = FindFloatingScoreSource(m_ingameOrigin.Get(), 0); }

void FloatingScoreManager::FollowRunner() {
    if (const Character* runner = Team::RunningCharacter()) m_ingameOrigin = &runner->Owner();
}

glm::vec3 FloatingScoreManager::FindFloatingScoreSource(const Object* sourceObject,
                                                        float sourceOffset) const {
    const Camera* overlayCamera = m_canvas ? m_canvas->camera.Get() : nullptr;
    const Camera* gameCamera =
        CameraController::Instance() ? CameraController::Instance()->MainCamera() : nullptr;
    // Without an object or one of the cameras, the last origin is returned, so OnLate leaves it
    // unchanged.
    if (!sourceObject || !overlayCamera || !gameCamera) return m_sourceOrigin;
    // The two cameras share only viewport coordinates, so the point goes from the game world to
    // the viewport and from there into the world of the overlay camera. Its depth is then replaced
    // by 0.
    const glm::vec3 point =
        overlayCamera->ViewportToWorld(gameCamera->WorldToViewport(sourceObject->Position()));
    return {point.x, point.y + sourceOffset, 0};
}

void FloatingScoreManager::ShowScore(int32_t score, Scoring::ScoreCriteria criteria) {
    // This is called without an instance, so one must exist before it is used. Points for other
    // criteria show no label here.
    if (criteria != Scoring::ScoreCriteria::EnemiesDestroyed || IsNull()) return;
    if (const Character* runner = Team::RunningCharacter())
        Instance()->ShowEnemyScore(score, runner->CurrentLane());
}

void FloatingScoreManager::ShowEnemyScore(int32_t score, std::optional<TrackPiece::Lane> lane) {
    constexpr auto criteria = Scoring::ScoreCriteria::EnemiesDestroyed;
    if (m_floatingScoreLabels.empty()) return;
    FloatingScoreLabel* last = m_floatingScoreLabels[m_lastLabelScoreUsedIndex].Get();
    // Points join the last label only in the same lane and while it is young enough: 100 and then
    // 50 show as 150. A change of lane starts a new label.
    if (last && last->Criteria == criteria && last->CanAcceptUpdatedScores() && m_laneLastLabelShown == lane)
        return last->UpdateScoreLabel(score);

    // The index moves before it is used, so it keeps naming the label started last, which the
    // check above relies on. After the last label, it returns to 0.
    m_lastLabelScoreUsedIndex = (m_lastLabelScoreUsedIndex + 1) % m_floatingScoreLabels.size();
    m_laneLastLabelShown = lane;
    FloatingScoreLabel* next = m_floatingScoreLabels[m_lastLabelScoreUsedIndex].Get();
    if (!next) return;
    // The position is set only when a number starts, so added points do not move a label.
    next->Owner().SetPosition(m_sourceOrigin);
    next->NewScoreLabel(score, criteria, m_enemyColor);
}

} // namespace Zephrun
