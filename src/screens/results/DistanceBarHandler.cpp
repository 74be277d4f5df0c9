#include "screens/results/DistanceBarHandler.h"

#include "profile/PlayerState.h"
#include "profile/PlayerStats.h"
#include "profile/inbox/InboxManager.h"
#include "profile/prizes/DistancePrizeManager.h"
#include "profile/prizes/Reward.h"
#include "runner/character/Team.h"
#include "screens/results/ResultsRunState.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLanguage.h"

#include <cmath>

namespace Zephrun {

DESCRIBE(DistanceBarHandler, Component, InitBar, StartCounter, FinishCounter, HasCharacter, IsCounting,
         PastLastThresold, m_slot, m_counterDuration, m_progressBar, m_progressTarget, m_progressValue,
         m_onFinished)

namespace {

constexpr int32_t MetresPerKilometre = 1000;

} // namespace

CharacterDefines::Type DistanceBarHandler::SlotCharacter() const {
    const PlayerState* profile = PlayerState::Instance();
    return profile ? profile->GetCharacterSlot(m_slot) : CharacterDefines::Type::None;
}

bool DistanceBarHandler::WasInRun() const {
    const Team* team = Team::Instance();
    for (std::size_t lane = 0; team && lane < Team::Slots; ++lane) {
        if (team->GetCharacterType(static_cast<TrackPiece::Lane>(lane)) == m_character) return true;
    }
    return false;
}

void DistanceBarHandler::InitBar() {
    m_character = SlotCharacter();
    if (m_character == CharacterDefines::Type::None || !m_progressBar.IsValid()) return;
    const auto distance = [this](PlayerStats::Stat stat) {
        return static_cast<int32_t>(PlayerStats::GetStatForCharacter(stat, m_character));
    };
    const int32_t total = distance(PlayerStats::Stat::DistanceRun_TotalProfile);
    const int32_t beforeRun = total - distance(PlayerStats::Stat::DistanceRun_Run);
    m_targetDistance = WasInRun() ? total : beforeRun;
    const bool isCounted = ResultsRunState::Instance().m_distanceCounted.test(m_slot);
    m_currentDistance = static_cast<float>(isCounted ? m_targetDistance : beforeRun);
    CalcBarTarget(m_currentDistance);
    UpdateProgressBar();
}

void DistanceBarHandler::StartCounter() {
    if (m_character == CharacterDefines::Type::None) return;
    ResultsRunState::Instance().m_distanceCounted.set(m_slot);
    m_isCounting = true;
}

void DistanceBarHandler::FinishCounter() {
    if (m_isCounting) CountTo(static_cast<float>(m_targetDistance));
}

void DistanceBarHandler::OnFrame() {
    if (!m_isCounting || !m_progressBar.IsValid()) return;
    if (PastLastThresold()) return FinishCounter();
    CountTo(m_currentDistance + std::trunc(m_progressIncrement * Time::Delta()));
}

// The distance is already saved, so a prize that is not sent now would never be.
void DistanceBarHandler::OnQuitting() {
    StartCounter();
    FinishCounter();
}

void DistanceBarHandler::CountTo(float distance) {
    const auto target = static_cast<float>(m_targetDistance);
    m_currentDistance = std::min(distance, target);
    while (!PastLastThresold() && m_currentDistance >= static_cast<float>(m_nextDistanceThreshold)) {
        AwardPrize();
        CalcBarTarget(static_cast<float>(m_nextDistanceThreshold));
    }
    UpdateProgressBar();
    if (distance < target) return;
    m_isCounting = false;
    m_onFinished.Raise();
}

void DistanceBarHandler::AwardPrize() const {
    const int32_t threshold = m_nextDistanceThreshold / MetresPerKilometre;
    const Reward* prize = DistancePrizeManager::Instance()->GetDistancePrizeForTarget(threshold);
    if (!prize) return;
    InboxManager::AddItem(LanguageStringIdentifier::INBOX_DEFAULT_TITLE,
                          LanguageStringIdentifier::INBOX_DISTANCE_PRIZE, prize->ProductID(),
                          prize->RewardInteger());
}

void DistanceBarHandler::CalcBarTarget(float distance) {
    const DistancePrizeManager* prizes = DistancePrizeManager::Instance();
    if (!prizes) return;
    const int32_t kilometres = static_cast<int32_t>(distance) / MetresPerKilometre;
    const int32_t next = prizes->CalcNextDistancePrizeLevel(kilometres);
    m_barStartFrom = MetresPerKilometre * prizes->CalcNextDistancePrizeLevelStart(kilometres);
    m_nextDistanceThreshold = MetresPerKilometre * next;
    m_progressIncrement = static_cast<float>(m_nextDistanceThreshold - m_barStartFrom) / m_counterDuration;

    const std::string target = PQLanguage::GetText(LanguageStringIdentifier::LABEL_DISTANCE_TARGET);
    m_progressTarget.Set(PastLastThresold() ? std::string() : Format(target, next));
}

void DistanceBarHandler::UpdateProgressBar() {
    if (PastLastThresold()) {
        m_progressValue.Set(std::string());
        m_progressBar.Set(1.0f);
        return;
    }
    m_progressValue.Set(ToText(m_currentDistance / MetresPerKilometre, "F1"));
    const auto span = static_cast<float>(m_nextDistanceThreshold - m_barStartFrom);
    m_progressBar.Set((m_currentDistance - static_cast<float>(m_barStartFrom)) / span);
}

} // namespace Zephrun
