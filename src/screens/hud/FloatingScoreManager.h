#pragma once

#include "content/scoring/Scoring.h"
#include "core/systems/MonoSingleton.h"
#include "platform/drawing/Color.h"
#include "track/segments/TrackPiece.h"

namespace platform {
class Canvas;
}

namespace Zephrun {

class FloatingScoreLabel;

// Shows the points for destroyed enemies at the runner's feet. Quick kills in one lane add up in one label.
class FloatingScoreManager : public MonoSingleton<FloatingScoreManager> {
    REFLECTED
public:
    // Places the labels after the camera has moved.
    static constexpr int LateOrder = 1000;

    // Does nothing for other criteria than EnemiesDestroyed, or while there is no manager.
    static void ShowScore(int32_t score, Scoring::ScoreCriteria criteria);

    // Returns the point of the overlay, in world space, that covers an object of the game's world.
    glm::vec3 FindFloatingScoreSource(const Object* sourceObject, float sourceOffset) const;

protected:
    void OnStart() override;
    void OnFrame() override;
    void OnLate() override;

private:
    void ShowEnemyScore(int32_t score, std::optional<TrackPiece::Lane> lane);
    void FollowRunner();
    void Event_StartRunning() { FollowRunner(); }
    void Event_ExitTunnel() { FollowRunner(); }

    Ref<Canvas> m_canvas;
    std::vector<Ref<FloatingScoreLabel>> m_floatingScoreLabels; // reused in turn
    Color m_enemyColor = Color::Rgb(0x000000);
    Color m_ringColor = Color::Rgb(0x000000);
    Color m_orbColor = Color::Rgb(0x000000);

    std::size_t m_lastLabelScoreUsedIndex = 0;
    std::optional<TrackPiece::Lane> m_laneLastLabelShown;
    Ref<Object> m_ingameOrigin;  // the running character
    glm::vec3 m_sourceOrigin{0}; // where the next label appears
};

} // namespace Zephrun
