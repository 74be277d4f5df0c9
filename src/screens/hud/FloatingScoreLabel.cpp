/*
 * Shows a score that can still grow for a short time. NewScoreLabel starts the number and resets
 * its age, OnFrame lets it age, and callers ask CanAcceptUpdatedScores before they add points with
 * UpdateScoreLabel.
 */
#include "screens/hud/FloatingScoreLabel.h"

#include "platform/animation/Animator.h"
#include "platform/interface/Text.h"
#include "platform/objects/Time.h"
#include "platform/text/Format.h"

namespace Zephrun {

DESCRIBE(FloatingScoreLabel, Component, Deactivate, Score, Description, Colour, m_text, m_animator,
         m_acceptUpdateTime)

void FloatingScoreLabel::OnFrame() { m_lifeTime += Time::Delta(); }

void FloatingScoreLabel::NewScoreLabel(int32_t score, Scoring::ScoreCriteria criteria, const Color& colour) {
    constexpr int32_t startHash = Animator::Hash("Start");
    Score = score;
    Criteria = criteria;
    Colour = colour;
    if (m_text) {
        m_text->color = colour;
        m_text->text = ToText(score, ",");
    }
    if (m_animator) m_animator->SetTrigger(startHash);
    // Only a new number resets the age. Added points do not, so with a limit of 2 seconds the
    // number is closed 2 seconds after its start, however many points have joined it.
    m_lifeTime = 0;
}

void FloatingScoreLabel::UpdateScoreLabel(int32_t extraScore) {
    Score += extraScore;
    if (m_text) m_text->text = ToText(Score, ",");
}

bool FloatingScoreLabel::CanAcceptUpdatedScores() const {
    return m_text && m_text->IsActiveAndEnabled() && m_lifeTime < m_acceptUpdateTime;
}

void FloatingScoreLabel::NewPowerUpLabel(const std::string& description, const Color& colour) {
    Description = description;
    Colour = colour;
    Owner().SetActive(true);
}

} // namespace Zephrun
