#include "content/scoring/Scoring.h"

#include "analytics/Telemetry.h"
#include "content/abilities/TurboCharger.h"
#include "content/scoring/Dashing.h"
#include "content/scoring/StageScoreMultiplier.h"
#include "core/events/PQEventDispatch.h"
#include "core/values/Saturating.h"
#include "platform/objects/Time.h"
#include "profile/PlayerStateWriter.h"
#include "profile/PlayerStats.h"
#include "profile/SpriteInventory.h"
#include "profile/characters/CharacterAbilityLevels.h"
#include "runner/character/Team.h"
#include "screens/hud/FloatingScoreManager.h"
#include "screens/leaderboards/LeaderboardController.h"
#include "screens/leaderboards/LeaderboardsMenu.h"
#include "store/Vendor.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/OverlaySystem.h"

DESCRIBE_ENUM(Zephrun::Scoring::ScoreCriteria, DistanceCovered, RingsCollected, OrbsCollected,
              EnemiesDestroyed, ObstacleDestroyed, DashPadHit, SpringHit, NearMiss, Combo, Hoop, Touchdown,
              Smash, Mine, BossMine)

namespace Zephrun {
namespace {

std::size_t CriteriaIndex(Scoring::ScoreCriteria criteria) { return static_cast<std::size_t>(criteria); }

std::size_t RunningCharacterIndex() {
    return static_cast<std::size_t>(Team::Instance() ? Team::Instance()->CurrentCharacterType()
                                                     : CharacterDefines::Type::None);
}

// The abilities of the whole team count, not only those of the running character.
float TeamAbilityMultiplier(Scoring::ScoreCriteria criteria) {
    const CharacterAbilityLevels* abilities = CharacterAbilityLevels::Instance();
    float multiplier = 1;
    if (!abilities || !Team::Instance()) return multiplier;
    for (std::size_t slot = 0; slot < Team::Slots; ++slot) {
        const CharacterDefines::Type type =
            Team::Instance()->GetCharacterType(static_cast<TrackPiece::Lane>(slot));
        if (type != CharacterDefines::Type::None)
            multiplier += abilities->GetUpgradableMultiplier(type, criteria) - 1;
    }
    return multiplier;
}

// What the points for one kind of event are multiplied by, apart from the run's own multiplier.
float CriteriaMultiplier(Scoring::ScoreCriteria criteria) {
    const StageScoreMultiplier* stage = StageScoreMultiplier::Instance();
    return TeamAbilityMultiplier(criteria) * (stage ? stage->GetCurrentMultiplier(criteria) : 1);
}

void CountDistanceStats(const Character& character, int64_t distance) {
    using enum PlayerStats::GenericStat;
    if (character.isOnRails()) {
        const bool isHigh = character.CurrentTrack()->TrackType() == Track::Type::Rails;
        PlayerStats::IncreaseStatBy(RailGrindDistance, distance);
        PlayerStats::IncreaseStatBy(isHigh ? RailGrindDistanceRails : RailGrindDistanceGround, distance);
    } else if (character.isOnGrapplex()) {
        PlayerStats::IncreaseStatBy(GrapplexDistance, distance);
    }
    PlayerStats::IncreaseStatBy(DistanceRun, distance);
    if (Dashing::IsDashing())
        PlayerStats::IncreaseStatBy(DashDistance, distance);
    else if (character.MainTrackMovementController().IsRolling())
        PlayerStats::IncreaseStatBy(RollDistance, distance);
    PlayerStats::IncreaseStatBy(DamageAvoidedDistance, distance);
}

} // namespace

DESCRIBE(Scoring, MonoSingleton<Scoring>, m_baseScoreValues, SetBaseScores, m_maxRingsBankingMultiplier,
         Event_StartRunning, Event_EndRunning, Event_StartTeamSwap, Event_EndTeamSwap, Event_StartBankRings,
         Event_ExitTunnel, Event_PlayerStateCreated)

void Scoring::SetBaseScores(const std::string& points) {
    m_baseScoreValues.assign(CriteriaCount, 0);
    for (std::string_view rest = points; !rest.empty();) {
        std::string_view entry = TakeToken(rest, ',');
        const auto criteria = ParseEnum<ScoreCriteria>(TakeToken(entry, ' '));
        const auto value = ParseNumber<float>(entry);
        if (!criteria || !value)
            throw InvalidArgumentError("Scores are written as \"RingsCollected 10, NearMiss 50\", not as \"" +
                                       points + "\"");
        m_baseScoreValues[CriteriaIndex(*criteria)] = *value;
    }
}

void Scoring::OnEnable() {
    using enum PQEventDispatch::Priority;
    PQEventDispatch::RegisterInterest(EventNames::StartRunning, this);
    PQEventDispatch::RegisterInterest(EventNames::EndRunning, this, Highest);
    PQEventDispatch::RegisterInterest(EventNames::StartTeamSwap, this);
    PQEventDispatch::RegisterInterest(EventNames::EndTeamSwap, this);
    PQEventDispatch::RegisterInterest(EventNames::StartBankRings, this);
    // The stage's telemetry must be sent before its statistics are reset.
    PQEventDispatch::RegisterInterest(EventNames::ExitTunnel, this, High);
}

void Scoring::OnStart() {
    PQEventDispatch::RegisterInterest(EventNames::PlayerStateCreated, this,
                                      PQEventDispatch::Priority::Highest);
}

void Scoring::Event_PlayerStateCreated(PlayerStateWriter& writer) {
    writer.PlayerState.SetGlobalMultiplier(1);
}

// --- One character's score ---

void Scoring::CharacterScore::Book(ScoreCriteria criteria, float quantity, float points) {
    m_scoringEventsAmount[CriteriaIndex(criteria)] += quantity;
    m_scoringEventsValues[CriteriaIndex(criteria)] += points;
}

void Scoring::CharacterScore::ResetScore(ScoreCriteria criteria) {
    m_scoringEventsAmount[CriteriaIndex(criteria)] = m_scoringEventsValues[CriteriaIndex(criteria)] = 0;
}

int64_t Scoring::CharacterScore::GetScore(ScoreCriteria criteria) const {
    return SaturatingCast<int64_t>(std::floor(m_scoringEventsValues[CriteriaIndex(criteria)]));
}

int64_t Scoring::CharacterScore::GetTotalScore() const {
    int64_t total = 0;
    for (std::size_t i = 0; i < CriteriaCount; ++i) total += GetScore(static_cast<ScoreCriteria>(i));
    return total;
}

int32_t Scoring::CharacterScore::GetScoringEventsAmount(ScoreCriteria criteria) const {
    return SaturatingCast<int32_t>(std::nearbyint(m_scoringEventsAmount[CriteriaIndex(criteria)]));
}

// --- Booking ---

void Scoring::AddScore(ScoreCriteria criteria, float quantity) {
    Scoring* scoring = Instance();
    if (!scoring) return;
    if (criteria == ScoreCriteria::OrbsCollected)
        PlayerStats::IncreaseStatBy(PlayerStats::GenericStat::OrbsCollected,
                                    SaturatingCast<int32_t>(quantity));
    if (criteria == ScoreCriteria::RingsCollected) {
        quantity *= SpriteInventory::GetEquippedFactor(&RingMultiplierBehaviour::GetMultiplier, 1.0f);
        scoring->m_pendingRings += quantity;
        const float whole = std::trunc(scoring->m_pendingRings);
        scoring->m_pendingRings -= whole;
        const auto rings = SaturatingCast<int32_t>(whole);
        scoring->m_currentHeldRings += rings;
        PlayerStats::IncreaseStatBy(PlayerStats::GenericStat::RingsCollected, rings);
    }
    const bool isObstacle = criteria == ScoreCriteria::Smash || criteria == ScoreCriteria::Mine;
    const ScoreCriteria bookedAs = isObstacle ? ScoreCriteria::ObstacleDestroyed : criteria;
    const float points = CriteriaMultiplier(bookedAs) * (scoring->GetBaseScoreValue(bookedAs) * quantity);
    scoring->Book(criteria, bookedAs, quantity, points);
}

int32_t Scoring::AddSpecificScoreBeforeMultipliers(ScoreCriteria criteria, float quantity,
                                                   float scorePerQuantityUnit) {
    return Book(criteria, criteria, quantity, quantity * scorePerQuantityUnit * CriteriaMultiplier(criteria));
}

// Applies the run's multiplier to the points. Returns how much the score has grown.
int32_t Scoring::Book(ScoreCriteria reportedAs, ScoreCriteria bookedAs, float quantity, float points) {
    RunningCharacterScore().Book(bookedAs, quantity, RunMultiplier() * points);
    const int64_t previousScore = std::exchange(m_currentScore, 0);
    for (const std::optional<CharacterScore>& score : m_characterScores) {
        if (score) m_currentScore += score->GetTotalScore();
    }
    const auto gained = static_cast<int32_t>(m_currentScore - previousScore);
    FloatingScoreManager::ShowScore(gained, reportedAs);
    OnScoreAdded.Invoke(reportedAs, quantity, gained);
    return gained;
}

// Creates the entry if the character has not run yet.
Scoring::CharacterScore& Scoring::RunningCharacterScore() {
    std::optional<CharacterScore>& score = m_characterScores[RunningCharacterIndex()];
    if (!score) score = CharacterScore();
    return *score;
}

float Scoring::RunMultiplier() const {
    const Character* character = Team::RunningCharacter();
    const float doubler = character && character->IsInScoreDoublerMode() ? 2 : 1;
    const float sprite =
        SpriteInventory::GetEquippedFactor(&GlobalMultiplierBehaviour::GetExtraMultiplier, 0.0f);
    return doubler * (sprite + PlayerState::Instance()->GlobalMultiplier + m_turboBoostScoreForThisRunOnly);
}

// --- Queries ---

float Scoring::GetBaseScoreValue(ScoreCriteria criteria) const {
    const std::size_t index = CriteriaIndex(criteria);
    return index < m_baseScoreValues.size() ? m_baseScoreValues[index] : 1;
}

int64_t Scoring::GetTotalScoreFromCriteria(ScoreCriteria criteria) const {
    int64_t total = 0;
    for (const std::optional<CharacterScore>& score : m_characterScores) {
        if (score) total += score->GetScore(criteria);
    }
    return total;
}

int64_t Scoring::GetCharacterScore(CharacterDefines::Type type) const {
    const std::optional<CharacterScore>& score = m_characterScores.at(static_cast<std::size_t>(type));
    return score ? score->GetTotalScore() : 0;
}

int64_t Scoring::GetCharacterScoreComponent(CharacterDefines::Type type, ScoreCriteria criteria) const {
    const std::optional<CharacterScore>& score = m_characterScores.at(static_cast<std::size_t>(type));
    return score ? score->GetScore(criteria) : 0;
}

int64_t Scoring::BestScore() const { return PlayerState::Instance()->BestScore; }

// --- Time and distance ---

void Scoring::OnFrame() {
    const Character* character = Team::RunningCharacter();
    if (!m_running || m_swapping || !character) return;
    const TrackSegment* segment = character->CurrentSegment();
    if (!segment || segment->SuppressScoring()) return;
    CountTime();
    PlayerStats::IncreaseStatBy(PlayerStats::GenericStat::FramesDrawnRunning, 1);
    CountDistance(*character);
}

void Scoring::CountTime() {
    m_pendingTime += Time::Delta();
    if (m_pendingTime <= 0.001f) return;
    const float milliseconds = std::floor(m_pendingTime * 1000);
    PlayerStats::IncreaseStatBy(PlayerStats::GenericStat::TimeRun, static_cast<int64_t>(milliseconds));
    m_pendingTime -= milliseconds / 1000;
}

void Scoring::CountDistance(const Character& character) {
    m_pendingDistance += character.CurrentActualSpeed() * Time::Delta();
    if (m_pendingDistance <= 1) return;
    const float distance = std::floor(m_pendingDistance);
    AddScore(ScoreCriteria::DistanceCovered, distance);
    CountDistanceStats(character, static_cast<int64_t>(distance));
    m_pendingDistance -= distance;
}

// --- Rings ---

void Scoring::BankRingsAmount(int32_t amount) {
    PlayerStats::IncreaseStatBy(PlayerStats::GenericStat::RingsBanked, amount);
    m_currentHeldRings = 0;
}

void Scoring::Event_StartBankRings() {
    constexpr int32_t maxAnimatedRings = 30;
    if (m_currentHeldRings != 0) {
        const int64_t stage = PlayerStats::GetStat(PlayerStats::Stat::Stages_Run);
        m_currentHeldRings *= static_cast<int32_t>(std::min<int64_t>(m_maxRingsBankingMultiplier, stage));
        if (Character* character = Team::RunningCharacter())
            character->AnimationController().BankRings(std::min(m_currentHeldRings, maxAnimatedRings));
        // The overlay reads the multiplied rings, so it is shown before they are banked.
        OverlaySystem::Instance()->ShowPage(OverlayPageIdentifier::ingame_ringsbanked);
    }
    BankRings();
}

// --- The course of a run ---

void Scoring::Event_StartRunning() {
    m_running = true;
    m_swapping = false; // the last run may have been quit during a swap
    m_currentScore = 0;
    m_currentHeldRings = 0; // rings are also booked between runs
    m_pendingTime = m_pendingDistance = m_pendingRings = 0;
    m_previousBestScore = BestScore();
    m_characterScores = {};
    RunningCharacterScore();
    m_preRunCharacterScores = m_characterScores;
    OverlaySystem::Instance()->ShowPage(OverlayPageIdentifier::ingame_floating_score);
    m_startingTeamSnapshot = {};
    m_startingTeamSnapshot.SnapshotCurrentTeam();
    m_turboBoostScoreForThisRunOnly = TurboCharger::GetCurrentTurboChargeAdditionalMultiplier();
}

void Scoring::Event_EndTeamSwap() {
    m_swapping = false;
    RunningCharacterScore();
}

void Scoring::Event_ExitTunnel() {
    Telemetry::A7_RunStageEnd(false);
    PlayerStats::IncreaseStatBy(PlayerStats::GenericStat::Stages, 1);
}

void Scoring::Event_EndRunning(PlayerStateWriter& writer, const std::string&) {
    BankRings();
    m_running = false;
    RecordRun(writer, RingsOfRun(), HiScore());
    if (LeaderboardsMenu::Instance()) LeaderboardController::RequestFetchFriendsLeaderboard(0);
}

int32_t Scoring::RingsOfRun() const {
    return static_cast<int32_t>(PlayerStats::GetStat(PlayerStats::Stat::RingsBanked_Run)) +
           m_currentHeldRings;
}

void Scoring::RecordRun(PlayerStateWriter& writer, int32_t rings, const HiScoreReport& report) {
    Vendor::RewardContent(Vendor::RewardContext(Vendor::ProductNames::GoldRingProductName, rings), writer,
                          nullptr, "GoldRingsCollected");
    writer.AttachHiScoreData(report);
    m_newBestScore = BestScore() < report.m_score;
    if (!m_newBestScore) return;
    m_previousBestScore = BestScore();
    writer.PlayerState.SetBestScore(report.m_score, report.m_snapshot);
}

} // namespace Zephrun
