#include "screens/results/DistanceBarHandler.h"

#include "profile/PlayerState.h"
#include "profile/PlayerStats.h"
#include "profile/prizes/DistancePrizeManager.h"
#include "runner/character/Team.h"
#include "screens/results/ResultsRunState.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLanguage.h"
#include "ui/pages/PageTime.h"

#include <cmath>

namespace Zephrun {

DESCRIBE(DistanceBarHandler, Component, InitBar, StartCounter, HasCharacter, IsCounting, PastLastThresold,
         m_slot, m_counterDuration, m_progressBar, m_progressTarget, m_progressValue, m_nextPrize,
         m_onPrizeReached, m_onFinished)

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
    // After a visit to another page the count is not repeated.
    const bool isCounted = !ResultsRunState::Instance().m_refreshScores;
    m_currentDistance = static_cast<float>(isCounted ? m_targetDistance : beforeRun);
    CalcBarTarget();
    UpdateProgressBar();
}

void DistanceBarHandler::StartCounter() { m_isCounting = m_character != CharacterDefines::Type::None; }

void DistanceBarHandler::OnFrame() {
    if (!m_isCounting || !m_progressBar.IsValid()) return;
    const auto target = static_cast<float>(m_targetDistance);
    m_currentDistance += std::trunc(m_progressIncrement * PageTime::Delta());
    if (m_currentDistance >= target || PastLastThresold()) {
        m_currentDistance = target;
        m_isCounting = false;
    }
    if (!PastLastThresold() && m_currentDistance >= static_cast<float>(m_nextDistanceThreshold)) {
        CalcBarTarget();
        m_onPrizeReached.Raise();
    }
    UpdateProgressBar();
    if (!m_isCounting) m_onFinished.Raise();
}

void DistanceBarHandler::CalcBarTarget() {
    const DistancePrizeManager* prizes = DistancePrizeManager::Instance();
    if (!prizes) return;
    const int32_t kilometres = static_cast<int32_t>(m_currentDistance) / MetresPerKilometre;
    const int32_t next = prizes->CalcNextDistancePrizeLevel(kilometres);
    m_barStartFrom = MetresPerKilometre * prizes->CalcNextDistancePrizeLevelStart(kilometres);
    m_nextDistanceThreshold = MetresPerKilometre * next;
    m_progressIncrement = static_cast<float>(m_nextDistanceThreshold - m_barStartFrom) / m_counterDuration;

    const std::string target = PQLanguage::GetText(LanguageStringIdentifier::LABEL_DISTANCE_TARGET);
    m_progressTarget.Set(PastLastThresold() ? std::string() : Format(target, next));
}

void DistanceBarHandler::UpdateProgressBar() {
    m_nextPrize.Set(!PastLastThresold());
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
