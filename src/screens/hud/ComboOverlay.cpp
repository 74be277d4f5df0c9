/*
 * Follows the combo chain through the events of Combo and turns each step into a description and a
 * score label. The start of a chain opens the page and its end closes it. The count and the timer
 * are read from Combo on request, while the score travels from DescribeStep to ShowLabel in
 * m_scoreForLabel, so these two must run in that order. Banking rings and the end of a team swap
 * start routines that hide the page or show it again within a chain.
 */
#include "screens/hud/ComboOverlay.h"

#include "content/scoring/Combo.h"
#include "core/events/PQEventDispatch.h"
#include "screens/hud/ComboScoreLabel.h"
#include "shell/EventNames.h"
#include "shell/flow/GameFlow.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLanguage.h"
#include "ui/stacks/OverlaySystem.h"

namespace Zephrun {

DESCRIBE(ComboOverlay, OverlayPage, CurrentComboCount, ComboTimer, ComboTimerNormalised,
         ComboScoreDescription, Event_StartBankRings, Event_EndTeamSwap, m_onComboStart, m_onComboIncrease,
         m_onComboLevelIncrease, m_onComboEnd, m_scoreLabels)

namespace {

constexpr float SecondsShownWhileBanking = 1;
constexpr float SecondsHiddenAfterSwap = 2;

// Criteria without a text of their own fall back to the general HUD_COMBO.
LanguageStringIdentifier ComboStepName(Scoring::ScoreCriteria criteria) {
    using enum LanguageStringIdentifier;
    switch (criteria) {
    case Scoring::ScoreCriteria::EnemiesDestroyed:
        return HUD_COMBO_ATTACK;
    case Scoring::ScoreCriteria::DashPadHit:
        return HUD_COMBO_DASHPAD;
    case Scoring::ScoreCriteria::SpringHit:
        return HUD_COMBO_SPRING;
    case Scoring::ScoreCriteria::NearMiss:
        return HUD_COMBO_DODGE;
    case Scoring::ScoreCriteria::Hoop:
        return HUD_COMBO_HOOP;
    case Scoring::ScoreCriteria::Touchdown:
        return HUD_COMBO_TOUCHDOWN;
    case Scoring::ScoreCriteria::Smash:
        return HUD_COMBO_SMASH;
    case Scoring::ScoreCriteria::Mine:
        return HUD_COMBO_MINE;
    default:
        return HUD_COMBO;
    }
}

} // namespace

void ComboOverlay::OnCreate() {
    OverlayPage::OnCreate();
    // Combo may not exist yet, so subscribing is left to a routine that waits for it.
    StartRoutine(ListenToCombo());
    PQEventDispatch::RegisterInterest(EventNames::StartBankRings, this);
    PQEventDispatch::RegisterInterest(EventNames::EndTeamSwap, this);
}

Routine ComboOverlay::ListenToCombo() {
    Routine wait = Combo::WaitOnInstance();
    co_await wait;
    Combo& combo = *Combo::Instance();
    // Each handler added here is removed in OnDestroy; a new one needs both lines.
    combo.OnComboStart += {this, &ComboOverlay::ComboStartHandler};
    combo.OnComboIncrease += {this, &ComboOverlay::ComboIncreaseHandler};
    combo.OnComboLevelIncrease += {this, &ComboOverlay::ComboLevelIncreaseHandler};
    combo.OnComboEnd += {this, &ComboOverlay::ComboEndHandler};
}

void ComboOverlay::OnDestroy() {
    OverlayPage::OnDestroy();
    // Combo may already be gone, and then there is nothing to unsubscribe from.
    Combo* combo = Combo::Instance();
    if (!combo) return;
    combo->OnComboStart -= {this, &ComboOverlay::ComboStartHandler};
    combo->OnComboIncrease -= {this, &ComboOverlay::ComboIncreaseHandler};
    combo->OnComboLevelIncrease -= {this, &ComboOverlay::ComboLevelIncreaseHandler};
    combo->OnComboEnd -= {this, &ComboOverlay::ComboEndHandler};
}

int32_t ComboOverlay::CurrentComboCount() const {
    // Without a Combo the count is 0, which the junction handlers below treat as no chain.
    return Combo::NotNull() ? Combo::Instance()->ComboCount() : 0;
}

float ComboOverlay::ComboTimer() const { return Combo::NotNull() ? Combo::Instance()->ComboTimer() : 0; }

float ComboOverlay::ComboTimerNormalised() const {
    const float window = Combo::NotNull() ? Combo::Instance()->MaxComboTimer() : 0;
    // With 1.5 seconds left of 3, the result is 0.5. A negative timer counts as 0, and a window of
    // 0 is never divided by.
    return window > 0 ? std::max(ComboTimer(), 0.0f) / window : 0;
}

// --- The chain ---

void ComboOverlay::ComboStartHandler(Scoring::ScoreCriteria criteria, int32_t score) {
    // A chain is announced a frame late, so its run may be over.
    if (!GameFlow::RunInProgress()) return;
    OverlaySystem::Instance()->ShowPage(*this);
    m_onComboStart.Raise();
    DescribeStep(criteria, score);
    ShowLabel();
}

void ComboOverlay::ComboIncreaseHandler(Scoring::ScoreCriteria criteria, int32_t score) {
    // This does not open the page, so a step made while the page is hidden leaves it hidden.
    m_onComboIncrease.Raise();
    DescribeStep(criteria, score);
    ShowLabel();
}

void ComboOverlay::ComboLevelIncreaseHandler(int32_t) { m_onComboLevelIncrease.Raise(); }

void ComboOverlay::ComboEndHandler() {
    m_onComboEnd.Raise();
    Close();
}

void ComboOverlay::DescribeStep(Scoring::ScoreCriteria criteria, int32_t score) {
    // A score of 1200 becomes "+1,200".
    m_scoreForLabel = Format("+{0:,}", score);
    ComboScoreDescription = PQLanguage::GetText(ComboStepName(criteria));
}

void ComboOverlay::ShowLabel() {
    if (m_scoreLabels.empty()) return;
    ComboScoreLabel* label = m_scoreLabels[m_scoreLabelIndex].Get();
    // The index moves on even if this label is missing, so a gap in the list costs one step its
    // label but does not stop the cycle. With three labels, the order is 0, 1, 2, 0.
    m_scoreLabelIndex = (m_scoreLabelIndex + 1) % m_scoreLabels.size();
    if (!label) return;
    label->Deactivate(); // in a fast chain it may still show an earlier step
    // The label copies Score into its text when it is enabled, so Score is set while the object is
    // inactive. Activating an object that is already active would not show the new score.
    label->Score = m_scoreForLabel;
    label->Owner().SetActive(true);
}

// --- Junctions ---

void ComboOverlay::Event_StartBankRings() {
    if (CurrentComboCount() > 0) StartRoutine(HideForBanking());
}

Routine ComboOverlay::HideForBanking() {
    co_await Seconds(SecondsShownWhileBanking);
    Close();
}

void ComboOverlay::Event_EndTeamSwap() {
    // A chain that goes on after the swap needs this to show the page again, as its further steps
    // do not open it.
    if (CurrentComboCount() > 0) StartRoutine(ShowAfterSwap());
}

Routine ComboOverlay::ShowAfterSwap() {
    co_await Seconds(SecondsHiddenAfterSwap);
    // The chain or the run may have ended during the wait.
    if (CurrentComboCount() > 0 && GameFlow::RunInProgress()) OverlaySystem::Instance()->ShowPage(*this);
}

} // namespace Zephrun
