#pragma once

#include "content/scoring/Scoring.h"
#include "platform/drawing/Color.h"

namespace platform {
class Animator;
class Text;
} // namespace platform

namespace Zephrun {

// A number that appears at the runner's feet. Its object stays active: the animator's trigger "Start" shows
// the text, and the end of that clip hides it.
class FloatingScoreLabel : public Component {
    REFLECTED
public:
    void NewScoreLabel(int32_t score, Scoring::ScoreCriteria criteria, const Color& colour);
    // Adds points to the number without restarting the animation.
    void UpdateScoreLabel(int32_t extraScore);
    bool CanAcceptUpdatedScores() const;
    // For a label whose layout binds to Description and Colour.
    void NewPowerUpLabel(const std::string& description, const Color& colour);
    void Deactivate() { Owner().SetActive(false); }

    int32_t Score = 0;
    std::string Description;
    Color Colour;
    Scoring::ScoreCriteria Criteria{};

protected:
    void OnFrame() override;

private:
    Ref<Text> m_text;
    Ref<Animator> m_animator;
    float m_acceptUpdateTime = 2; // seconds of game time
    float m_lifeTime = 0;         // since the label was last started
};

} // namespace Zephrun
