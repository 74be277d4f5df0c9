/*
 * Computes the figures that the layout shows when rings are banked. Show must run first: it stores
 * the multiplier and its predecessor, which the two animation callbacks then only compare to
 * decide whether to raise their events.
 */
#include "screens/hud/RingsBanked.h"

#include "content/scoring/Scoring.h"
#include "platform/text/Format.h"
#include "profile/PlayerStats.h"

namespace Zephrun {

DESCRIBE(RingsBanked, OverlayPage, UpdateMultiplierLabelIfNeeded, ShowMaxedMultiplierIfNeeded,
         m_onMultiplierIncreased, m_onMultiplierCapped, m_ringsBanked, m_ringsbeforeMultiplier,
         m_multiplierUsed, m_multiplierPrevious, m_maxMultiplier)

void RingsBanked::Show(const Value& parameters) {
    const Scoring* scoring = Scoring::Instance();
    if (scoring) m_maxMultiplier = scoring->m_maxRingsBankingMultiplier;
    m_ringsBanked = scoring ? scoring->CurrentHeldRings() : 0;
    m_multiplierValue = static_cast<int32_t>(PlayerStats::GetStat(PlayerStats::Stat::Stages_Run));
    OverlayPage::Show(parameters);

    if (m_multiplierValue > m_maxMultiplier) {
        m_multiplierValue = m_previousMultiplierValue = m_maxMultiplier;
        m_onMultiplierCapped.Raise();
    } else {
        // Stage 3 goes from x2 to x3, while stage 1 stays at x1, so no increase is announced.
        m_previousMultiplierValue = std::max(1, m_multiplierValue - 1);
    }
    m_multiplierPrevious = Format("x{0:,}", m_previousMultiplierValue);
    m_multiplierUsed = Format("x{0:,}", m_multiplierValue);
    // The held rings are already multiplied, so 300 rings at x3 were 100 before. The check avoids
    // a division by zero.
    m_ringsbeforeMultiplier = m_multiplierValue != 0 ? m_ringsBanked / m_multiplierValue : 0;
}

void RingsBanked::UpdateMultiplierLabelIfNeeded() {
    if (m_multiplierValue > 1 && m_multiplierValue != m_previousMultiplierValue)
        m_onMultiplierIncreased.Raise();
}

void RingsBanked::ShowMaxedMultiplierIfNeeded() {
    if (m_multiplierValue == m_maxMultiplier) m_onMultiplierCapped.Raise();
}

} // namespace Zephrun
