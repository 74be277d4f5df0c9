/*
 * Measures a mission's progress during runs, detects its completion and pays its prizes into the
 * inbox. StartMission() activates the object, restores earlier progress and copies the criteria;
 * then OnFrame() compares CalculateProgress() with the target. The count has two parts: m_progress
 * holds what was gained before, and the start values mark where the current stretch began. A
 * character change or the end of a run moves the current stretch into m_progress. Award() is a
 * separate step that completion does not trigger here directly.
 */
#include "profile/missions/Mission.h"

#include "core/events/PQEventDispatch.h"
#include "presentation/tutorial/FTUEActionTelemetryEvent.h"
#include "profile/PlayerStateWriter.h"
#include "profile/missions/MissionManager.h"
#include "profile/prizes/Reward.h"
#include "runner/character/Team.h"
#include "shell/flow/GameFlow.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLanguage.h"

DESCRIBE_ENUM(Zephrun::Mission::SecondaryCriteriaFunction, NoSecondaryCriteria,
              MustBeEqualToSecondaryCriteria, MustBeAtLeastSecondaryCriteria)

namespace Zephrun {

DESCRIBE(Mission, Component, m_RequiredCharacter, m_NumericalTarget, m_ID, m_IsChainA, m_IsFTUEMission,
         m_PowerUpType, m_AnyType, m_skipProductID, m_InOneRun, m_endRunOnCompletion,
         m_completeFTUEPhaseOnCompletion, m_OnComplete, m_OnAward, m_primaryCriteria, m_secondaryCriteria,
         m_secondaryFunction, m_secondaryTarget, m_descriptionId, m_image, Event_TeamSwapCharacterSelected)

namespace {

// Returns the value that counts towards a goal: the best value so far, or what was counted before plus the
// growth since the start. A level is neither, so it counts as it is.
int64_t MeasureProgress(const MissionCriteria& criteria, int64_t& counted, int64_t start) {
    const int64_t current = criteria.GetProgress();
    if (criteria.Type() == MissionCriteria::CriteriaType::CriteriaCharacterLevel) return current;
    // Only this branch writes to `counted`, so even a plain query can change a peak mission's
    // stored progress.
    if (criteria.IsPeakCriteria()) return counted = std::max(counted, current);
    // With 30 counted, a start of 100 and a current value of 120, this gives 50. A caller that
    // stores the result in `counted` must then move the start or stop counting, or the same 20
    // would be added again.
    return current - start + counted;
}

int64_t StartOfCountNow(const MissionCriteria& criteria) {
    return criteria.IsPeakCriteria() ? 0 : criteria.GetProgress();
}

void SendTutorialStep(const Ref<FTUEActionTelemetryEvent>& step) {
    if (step) step->TriggerFTUEActionTelemetryEvent();
}

} // namespace

void Mission::OnStart() {
    if (MissionManager* manager = MissionManager::Instance()) manager->Add(*this);
}

// Not formatted earlier, because the save brings back the server's texts after the missions are created.
const std::string& Mission::Description() const {
    // The text is built once, so later changes to the targets stay invisible until m_description
    // is cleared.
    if (m_description.empty())
        m_description = Format(PQLanguage::GetText(m_descriptionId), m_NumericalTarget, m_secondaryTarget);
    return m_description;
}

std::shared_ptr<Picture> Mission::Image() const {
    if (m_image) return m_image;
    const MissionManager* manager = MissionManager::Instance();
    const MissionCriteria* criteria =
        manager ? manager->FindMissionCriteriaByType(m_primaryCriteria) : nullptr;
    return criteria ? criteria->Image() : nullptr;
}

// --- Progress ---

int64_t Mission::CalculateProgress() {
    if (m_Complete || m_Skipped) return m_NumericalTarget;
    // While another character runs or the object is inactive, the criterion may still grow, so
    // only the stored share is reported.
    if (!Owner().IsActive() || !HasValidCharacter() || !m_trackingPrimaryCriteria)
        return std::max<int64_t>(m_progress, 0);

    const int64_t progress =
        MeasureProgress(*m_trackingPrimaryCriteria, m_progress, m_primaryProgressAtStart);
    if (m_trackingSecondaryCriteria) {
        const int64_t secondary =
            MeasureProgress(*m_trackingSecondaryCriteria, m_secondaryProgress, m_secondaryProgressAtStart);
        const bool mustBeEqual =
            m_secondaryFunction == SecondaryCriteriaFunction::MustBeEqualToSecondaryCriteria;
        // A failed condition discards the whole count. If the secondary value must equal 0, one
        // unit of growth turns a primary progress of 400 into 0, and both criteria count afresh
        // from their current values.
        if (mustBeEqual ? secondary != m_secondaryTarget : secondary < m_secondaryTarget) {
            m_primaryProgressAtStart = StartOfCountNow(*m_trackingPrimaryCriteria);
            m_secondaryProgressAtStart = StartOfCountNow(*m_trackingSecondaryCriteria);
            m_progress = m_secondaryProgress = 0;
            return 0;
        }
    }
    return std::max<int64_t>(progress, 0);
}

int64_t Mission::PeekProgress() {
    // These four values are all that CalculateProgress() changes. If it ever changes another, that
    // one must be saved and restored here too.
    const std::tuple count(m_progress, m_primaryProgressAtStart, m_secondaryProgress,
                           m_secondaryProgressAtStart);
    const int64_t progress = CalculateProgress();
    std::tie(m_progress, m_primaryProgressAtStart, m_secondaryProgress, m_secondaryProgressAtStart) = count;
    return progress;
}

float Mission::CalculateProgressFactor() {
    // A target of zero gives 0 instead of a division by zero. This uses CalculateProgress(), not
    // PeekProgress(), so reading the factor can restart the count.
    return m_NumericalTarget > 0 ? static_cast<float>(CalculateProgress()) / m_NumericalTarget : 0;
}

// Stored progress is capped one below the target: 50 stored against a target now at 40 becomes 39,
// so the mission still has to be finished in play.
void Mission::GetProgressFromPlayerState() {
    const PlayerState* profile = PlayerState::Instance();
    if (m_InOneRun || !profile)
        m_progress = 0;
    else
        m_progress = m_IsChainA ? profile->ChainAMissionProgress : profile->ChainBMissionProgress;
    // The mission's target or criterion may have changed since. What is not paid must not look complete.
    m_progress = std::min<int64_t>(m_progress, std::max(m_NumericalTarget - 1, 0));
}

void Mission::StoreProgress(PlayerStateWriter& writer) {
    // For a mission over several runs this also works after EndRun(), which leaves the total in
    // m_progress.
    const auto progress = static_cast<int32_t>(CalculateProgress());
    if (m_IsChainA) {
        writer.PlayerState.SetChainAMissionProgress(progress);
        writer.PlayerState.IncChainAMissionRuns();
    } else {
        writer.PlayerState.SetChainBMissionProgress(progress);
        writer.PlayerState.IncChainBMissionRuns();
    }
}

void Mission::PowerUpConsumed(PowerUp::Type type) {
    // Adds directly to m_progress, the share that CalculateProgress() builds on.
    if (Owner().IsActive() && HasValidCharacter() && (m_AnyType || type == m_PowerUpType)) ++m_progress;
}

// --- The run ---

void Mission::StartMission() {
    Owner().SetActive(true);
    GatherRewards();
    GetProgressFromPlayerState();

    const auto track = [this](MissionCriteria::CriteriaType type, std::optional<MissionCriteria>& tracking) {
        const MissionCriteria* criteria = MissionManager::Instance()->FindMissionCriteriaByType(type);
        tracking = criteria ? std::optional(*criteria) : std::nullopt;
        // Only the first activation takes the criterion's own starting value; later ones start
        // from 0. m_everActivated is therefore set after both criteria are tracked, or the
        // secondary one would miss its starting value.
        return criteria && !m_everActivated ? criteria->GetStartingProgress() : 0;
    };
    m_primaryProgressAtStart = track(m_primaryCriteria, m_trackingPrimaryCriteria);
    m_secondaryProgress = m_secondaryProgressAtStart = 0;
    if (m_secondaryFunction == SecondaryCriteriaFunction::NoSecondaryCriteria)
        m_trackingSecondaryCriteria.reset();
    else
        m_secondaryProgressAtStart = track(m_secondaryCriteria, m_trackingSecondaryCriteria);
    m_everActivated = true;
    m_Complete = m_Skipped = false;

    if (m_RequiredCharacter != CharacterDefines::Type::None)
        PQEventDispatch::RegisterInterest(EventNames::TeamSwapCharacterSelected, this);
    m_currentCharacterType =
        Team::Instance() ? Team::Instance()->CurrentCharacterType() : CharacterDefines::Type::None;
}

void Mission::OnFrame() {
    if (CompleteIfReached() && m_endRunOnCompletion)
        GameFlow::EndRun("Mission Run End", GameFlow::EndReason::EndedByMission);
}

bool Mission::CompleteIfReached() {
    if (m_Complete || CalculateProgress() < m_NumericalTarget) return false;
    // Set before the manager and the listeners are told, so that they see a finished mission and a
    // nested call returns false.
    m_Complete = true;
    m_runStageIdx = static_cast<int32_t>(PlayerStats::GetStat(PlayerStats::Stat::Stages_Run));
    MissionManager::Instance()->Completed(*this);
    PlayerStats::IncreaseStatBy(PlayerStats::GenericStat::MissionsCompleted, 1);
    PQEventDispatch::GenerateEvent(EventNames::OnMissionCompleted, *this);
    SendTutorialStep(m_OnComplete);
    return true;
}

// Keeps what the required character has achieved, and counts again from its next turn.
void Mission::Event_TeamSwapCharacterSelected() {
    if (!Owner().IsActive() || !m_trackingPrimaryCriteria) return;
    // m_currentCharacterType still names the outgoing character here, so its gains are stored
    // before the switch. If it leaves with 20 and the criterion stands at 50 on its return,
    // counting resumes as 20 plus the growth beyond 50.
    if (HasValidCharacter()) {
        m_progress = MeasureProgress(*m_trackingPrimaryCriteria, m_progress, m_primaryProgressAtStart);
        if (m_trackingSecondaryCriteria) {
            m_secondaryProgress = MeasureProgress(*m_trackingSecondaryCriteria, m_secondaryProgress,
                                                  m_secondaryProgressAtStart);
        }
    }
    m_currentCharacterType = Team::Instance()->CurrentCharacterType();
    if (!HasValidCharacter()) return;
    m_primaryProgressAtStart = StartOfCountNow(*m_trackingPrimaryCriteria);
    if (m_trackingSecondaryCriteria)
        m_secondaryProgressAtStart = StartOfCountNow(*m_trackingSecondaryCriteria);
}

void Mission::EndRun() {
    if (m_InOneRun)
        m_progress = m_secondaryProgress = 0;
    else if (m_trackingPrimaryCriteria)
        m_progress = CalculateProgress();
    m_currentCharacterType = CharacterDefines::Type::None;
    Owner().SetActive(false);
}

// --- Completion and prizes ---

void Mission::SetComplete(bool skipped) {
    // Unlike CompleteIfReached(), this neither informs the manager nor raises the completion
    // event.
    m_Complete = true;
    m_Skipped = skipped;
    SendTutorialStep(m_OnComplete);
    if (skipped) PlayerStats::IncreaseStatBy(PlayerStats::GenericStat::MissionSkipped, 1);
}

void Mission::Award(PlayerStateWriter& writer) {
    AwardReward(writer);
    SendTutorialStep(m_OnAward);
    // A skipped tutorial mission still pays its prizes but does not complete its phase.
    if (m_IsFTUEMission && m_Complete && !m_Skipped)
        FTUEManager::CompletePhaseImmediately(m_completeFTUEPhaseOnCompletion, writer);
}

void Mission::AwardReward(PlayerStateWriter& writer) {
    GatherRewards();
    const std::vector<InboxManager::InboxItem>& inbox = writer.PlayerState.Instance().LocalInboxItems;
    // An index stays valid when the inbox reallocates, unlike an iterator. With 3 items before and
    // 2 added at the end, positions 3 and 4 are copied.
    const std::ptrdiff_t firstNew = std::ssize(inbox);
    for (const Ref<Reward>& reward : m_rewards) {
        InboxManager::AddItem(LanguageStringIdentifier::INBOX_DEFAULT_TITLE, Description(),
                              reward->ProductID(), reward->RewardInteger(), writer);
    }
    // A reward of several boxes is one item for each box.
    m_inboxItemsRewarded.assign(inbox.begin() + firstNew, inbox.end());
}

void Mission::GatherRewards() {
    // Gathers once; AwardReward() calls this too, so a mission that was never started can still
    // pay.
    if (!m_rewards.empty()) return;
    for (Reward* reward : Owner().GetAll<Reward>()) m_rewards.push_back(reward);
}

// Leaves m_everActivated alone, so a later start still counts from 0.
void Mission::Reset() {
    m_Complete = m_Skipped = false;
    m_progress = m_secondaryProgress = 0;
    m_primaryProgressAtStart = m_secondaryProgressAtStart = 0;
}

} // namespace Zephrun
