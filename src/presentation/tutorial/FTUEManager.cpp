#include "presentation/tutorial/FTUEManager.h"

#include "analytics/TrackingEvent.h"
#include "core/events/PQEventDispatch.h"
#include "platform/text/Unicode.h"
#include "presentation/tutorial/FTUEActionTelemetryEvent.h"
#include "profile/PlayerStateWriter.h"
#include "profile/PlayerStats.h"
#include "profile/characters/CharacterUnLocks.h"
#include "profile/missions/MissionManager.h"
#include "runner/character/CharacterLoader.h"
#include "server/ServerDispatch.h"
#include "shell/flow/GameFlow.h"
#include "shell/time/TimeScaler.h"

DESCRIBE_ENUM(Zephrun::FTUEManager::Phase, FTUE_Start, FTUE_Inbox_First_Prize, FTUE_Character_Purchase,
              FTUE_Run_With_Second_Character, FTUE_Sprite_Get_First_Drop, FTUE_Sprite_Equip_First_sprite,
              FTUE_Run_With_Sprite, FTUE_Sprite_Get_Second_Drop, FTUE_Events, FTUE_TurboCharger,
              Tutorial_Gameplay, Tutorial_Brakka, Tutorial_Junction, Tutorial_Grapplex, Tutorial_Umbrik,
              Tutorial_Boss, Tutorial_Crocan)

namespace Zephrun {

DESCRIBE_RECORD(FTUEManager::PhaseSequenceStep, m_completedPhase, m_phasesToActivate)
DESCRIBE(FTUEManager, MonoSingleton<FTUEManager>, m_phaseSequences, m_intialActiveFTUEPhases,
         m_phasesThatRequireServer, m_dashMultiplier, m_firstRunDeathTelemetry,
         m_purchase3rdCharacterTelemetry, m_intialKorrinRingBalance, m_initialGoldRingBalance,
         Event_StartRunning, Event_EndRunning, Event_TeamSwapCharacterSelected, Event_OnUnlockCharacter,
         Event_PlayerStateCreated, Event_PlayerStateMigrated, Event_PlayerStateLoadComplete,
         Event_OnPropertyStoreSave, Event_OnPropertyStoreLoad)

namespace {

bool Contains(const std::vector<std::string>& steps, std::string_view step) {
    return std::ranges::find(steps, step) != steps.end();
}

template <class Writer>
bool ActivateIfNew(Writer& writer, FTUEManager::Phase phase) {
    if (FTUEManager::IsPhaseActive(phase) || FTUEManager::IsPhaseComplete(phase)) return false;
    // The stored set, not ActivePhases(): that one lacks the phases that are only hidden for the moment.
    writer.PlayerState.SetActiveFTUEPhases(PlayerState::Instance()->ActiveFTUEPhases |
                                           static_cast<int32_t>(phase));
    PQEventDispatch::GenerateEvent(EventNames::OnPhaseStart);
    return true;
}

} // namespace

void FTUEManager::OnCreate() {
    MonoSingleton::OnCreate();
    PQEventDispatch::RegisterInterest(EventNames::EndRunning, this);
    PQEventDispatch::RegisterInterest(EventNames::PlayerStateCreated, this);
    PQEventDispatch::RegisterInterest(EventNames::PlayerStateLoadComplete, this);
    PQEventDispatch::RegisterInterest(EventNames::OnUnlockCharacter, this);
    PQEventDispatch::RegisterInterest(EventNames::StartRunning, this);
    PQEventDispatch::RegisterInterest(EventNames::PlayerStateMigrated, this);
    PQEventDispatch::RegisterInterest(EventNames::TeamSwapCharacterSelected, this);
    PQEventDispatch::RegisterInterest(EventNames::OnPropertyStoreSave, this);
    PQEventDispatch::RegisterInterest(EventNames::OnPropertyStoreLoad, this);
}

// --- Queries ---

int32_t FTUEManager::ActivePhases() {
    const PlayerState* profile = PlayerState::Instance();
    if (IsNull() || !profile) return 0;
    int32_t hidden = Instance()->m_pendingCompletedPhases.ToInt();
    if (!ServerDispatch::IsOnline()) hidden |= static_cast<int32_t>(Instance()->m_phasesThatRequireServer);
    return profile->ActiveFTUEPhases & ~hidden;
}

bool FTUEManager::IsPhaseComplete(Phase phases) {
    if (IsNull()) return true;
    const PlayerState* profile = PlayerState::Instance();
    const auto mask = static_cast<int32_t>(phases);
    return (profile && BitFlags32(profile->CompletedFTUEPhases).IsSet(mask)) ||
           Instance()->m_pendingCompletedPhases.IsSet(mask);
}

bool FTUEManager::IsPhaseWaitingForServer(Phase phase) {
    const PlayerState* profile = PlayerState::Instance();
    return profile && BitFlags32(profile->ActiveFTUEPhases).IsSet(static_cast<int32_t>(phase)) &&
           !IsPhaseActive(phase) && !IsPhaseComplete(phase);
}

bool FTUEManager::IsAnyPhaseComplete(Phase phases) {
    if (IsNull()) return true;
    const PlayerState* profile = PlayerState::Instance();
    const auto mask = static_cast<int32_t>(phases);
    return (profile && BitFlags32(profile->CompletedFTUEPhases).IsAnySet(mask)) ||
           Instance()->m_pendingCompletedPhases.IsAnySet(mask);
}

bool FTUEManager::ShowCharacterTutorial(CharacterDefines::Type character) {
    using Type = CharacterDefines::Type;
    return (character == Type::Brakka && ShowBrakkaTutorial()) ||
           (character == Type::Crocan && ShowCrocanTutorial()) ||
           (character == Type::Umbrik && ShowUmbrikTutorial());
}

// --- Activating and completing phases ---

void FTUEManager::ActivatePhases(int32_t mask, PlayerStateWriter& writer) {
    const int32_t active = PlayerState::Instance()->ActiveFTUEPhases | mask;
    writer.PlayerState.SetActiveFTUEPhases(active);
    FTUEHackSafetyNet(writer, active);
    PQEventDispatch::GenerateEvent(EventNames::OnPhaseStart);
}

// The completed phases change first, because activating the phases notifies the pages.
void FTUEManager::DebugResetPhases(int32_t mask) {
    PlayerStateWriter writer("Debug Reset FTUE Phases");
    writer.PlayerState.SetCompletedFTUEPhases(PlayerState::Instance()->CompletedFTUEPhases & ~mask);
    ActivatePhases(mask, writer);
    writer.Dispose();
}

bool FTUEManager::ActivatePhase(PlayerStateWriter& writer, Phase phase) {
    return ActivateIfNew(writer, phase);
}
bool FTUEManager::ActivatePhase(NonCriticalPlayerStateWriter& writer, Phase phase) {
    return ActivateIfNew(writer, phase);
}

void FTUEManager::CompletePhase(Phase phase, bool force) {
    if (IsNull() || (!IsPhaseActive(phase) && !force)) return;
    if (GameFlow::RunInProgress()) {
        Instance()->m_pendingCompletedPhases.Set(static_cast<int32_t>(phase), true);
    } else {
        PlayerStateWriter writer("Completing FTUE stage");
        CompletePhaseImmediately(phase, writer);
        writer.Dispose();
    }
    TrackingEvent::Send("af_tutorial_completion", {{"af_content_id", ToLower(EnumName(phase))}});
}

void FTUEManager::CompletePhaseImmediately(Phase phase, PlayerStateWriter& writer) {
    if (IsNull()) return;
    const auto mask = static_cast<int32_t>(phase);
    const int32_t completedBefore = PlayerState::Instance()->CompletedFTUEPhases;
    int32_t active = PlayerState::Instance()->ActiveFTUEPhases & ~mask;
    bool isFollowed = false;
    for (const PhaseSequenceStep& step : Instance()->m_phaseSequences) {
        if (!(mask & static_cast<int32_t>(step.GetCompletedPhase()))) continue;
        active = (active | step.GetPhasesToActivate()) & ~completedBefore;
        isFollowed = true;
    }
    writer.PlayerState.SetCompletedFTUEPhases(completedBefore | mask);
    writer.PlayerState.SetActiveFTUEPhases(active);
    FTUEHackSafetyNet(writer, active);
    PQEventDispatch::GenerateEvent(EventNames::OnPhaseComplete);
    if (isFollowed) PQEventDispatch::GenerateEvent(EventNames::OnPhaseStart);
}

void FTUEManager::CompletePhasesImmediately(BitFlags32 phases, PlayerStateWriter& writer) {
    for (int32_t index = 0; index < 32; ++index) {
        if (phases.IsIndexSet(index)) CompletePhaseImmediately(static_cast<Phase>(1u << index), writer);
    }
}

// --- Runs ---

void FTUEManager::Event_StartRunning() {
    if (GameplayTutorialInProgress()) Locks() = {true, true, true, true};
    m_pendingCompletedPhases.Clear();
}

void FTUEManager::Event_EndRunning(PlayerStateWriter& writer, const std::string&) {
    TimeScaler::SetGame(1); // a checkpoint may have slowed the game down
    Locks() = {};
    m_replayingTutorial = std::exchange(m_replayAfterRun, false);
    CompletePhasesImmediately(m_pendingCompletedPhases, writer);
    m_pendingCompletedPhases.Clear();
}

void FTUEManager::TutorialCompletedThisRun() {
    if (IsNull()) return;
    Instance()->m_replayingTutorial = false;
    CompletePhase(Phase::Tutorial_Gameplay, false);
}

// --- Commands of the menus ---

// During a run, the replay must wait: the tutorial also makes the runner safe from obstacles.
bool& FTUEManager::ReplayOfNextRun() {
    return GameFlow::RunInProgress() ? m_replayAfterRun : m_replayingTutorial;
}

void FTUEManager::ReplayTutorial() {
    if (NotNull()) Instance()->ReplayOfNextRun() = true;
}

void FTUEManager::PostponeReplay() {
    if (NotNull()) Instance()->m_replayAfterRun = std::exchange(Instance()->m_replayingTutorial, false);
}

void FTUEManager::StartTurboChargerFTUE() {
    NonCriticalPlayerStateWriter writer;
    ActivatePhase(writer, Phase::FTUE_TurboCharger);
}

void FTUEManager::ResetFTUETutorials() {
    if (IsNull()) return;
    PlayerStateWriter writer("ResettingFTUETutorials");
    writer.PlayerState.SetActiveFTUEPhases(static_cast<int32_t>(Instance()->m_intialActiveFTUEPhases));
    writer.PlayerState.SetCompletedFTUEPhases(0);
    CharacterLoader::SetupFTUETeam();
    MissionManager::Instance()->SetFTUEMission(0, writer);
    CharacterUnLocks::ResetCharacterUnlocks(writer);
    writer.Dispose();
    NotifyPages();
}

void FTUEManager::SkipFTUETutorials() {
    Locks() = {};
    PlayerStateWriter writer("skipping tutorials");
    writer.PlayerState.SetActiveFTUEPhases(0);
    writer.PlayerState.SetCompletedFTUEPhases(-1);
    MissionManager::Instance()->SetFTUEMission(-1, writer);
    writer.Dispose();
    NotifyPages();
}

// --- Telemetry ---

void FTUEManager::FirstRunTelemetry() {
    if (IsNull() || !Instance()->m_firstRunDeathTelemetry) return;
    if (PlayerStats::GetStat(PlayerStats::Stat::NumberOfRuns_TotalProfile) == 1)
        Instance()->m_firstRunDeathTelemetry->TriggerFTUEActionTelemetryEvent();
}

void FTUEManager::Event_OnUnlockCharacter(PlayerStateWriter&) {
    if (m_purchase3rdCharacterTelemetry &&
        PlayerStats::GetStat(PlayerStats::Stat::CharactersUnlocked_TotalProfile) == 2)
        m_purchase3rdCharacterTelemetry->TriggerFTUEActionTelemetryEvent();
}

bool FTUEManager::HasTelemetryEventBeenSent(std::string_view stepid) {
    const PlayerState* profile = PlayerState::Instance();
    return (profile && Contains(profile->FTUEActionsTriggered, stepid)) ||
           (NotNull() && Contains(Instance()->m_pendingTelemetryEvents, stepid));
}

void FTUEManager::LogFTUITelemetryEvent(const std::string& stepid) {
    if (IsNull()) return;
    std::vector<std::string>& pending = Instance()->m_pendingTelemetryEvents;
    if (!Contains(pending, stepid)) pending.push_back(stepid);
}

void FTUEManager::PostTelemetryEvents(PlayerStateWriter& writer) {
    if (IsNull()) return;
    for (const std::string& step : std::exchange(Instance()->m_pendingTelemetryEvents, {}))
        writer.PlayerState.LogFTUEActionTriggered(step);
}

} // namespace Zephrun
