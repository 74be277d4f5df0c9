#pragma once

#include "core/flags/BitFlags32.h"
#include "core/systems/MonoSingleton.h"
#include "platform/objects/Engine.h"
#include "shell/CharacterDefines.h"

namespace Zephrun {

class FTUEActionTelemetryEvent;
class NonCriticalPlayerStateWriter;
class PlayerState;
class PlayerStateWriter;
class PQPropertyList;

// The tutorial (first-time user experience), which guides new players through their first runs and the menus.
//
// It consists of phases. The profile stores which ones are active and which are complete. Completing a phase
// activates the ones that follow it in m_phaseSequences. Pages react through FTUEUIComponent and
// FTUESequence.
//
// The static methods also work in a scene without the manager. There, every phase counts as complete.
class FTUEManager : public MonoSingleton<FTUEManager> {
    REFLECTED
public:
    // Single bits; a value may also be a mask of several phases.
    enum class Phase : int32_t {
        // The menu tutorial, in this order.
        FTUE_Start = 1, // until the first tutorial mission is paid
        FTUE_Inbox_First_Prize = 2,
        FTUE_Character_Purchase = 4,
        FTUE_Run_With_Second_Character = 8,
        FTUE_Sprite_Get_First_Drop = 16,
        FTUE_Sprite_Equip_First_sprite = 32,
        FTUE_Run_With_Sprite = 64,
        FTUE_Sprite_Get_Second_Drop = 128,
        FTUE_Events = 256,
        FTUE_TurboCharger = 512,
        // The tutorials of the run. They are active from the start, and each appears when it is first needed.
        Tutorial_Gameplay = 0x100000,
        Tutorial_Brakka = 0x200000,
        Tutorial_Junction = 0x400000,
        Tutorial_Grapplex = 0x800000,
        Tutorial_Umbrik = 0x1000000,
        Tutorial_Boss = 0x2000000,
        Tutorial_Crocan = 0x4000000,
    };

    static constexpr int32_t MenuPhases = 0x3FF; // the first group above

    struct PhaseSequenceStep {
        REFLECTED_RECORD
        Phase GetCompletedPhase() const { return m_completedPhase; }
        int32_t GetPhasesToActivate() const { return static_cast<int32_t>(m_phasesToActivate); }

        Phase m_completedPhase = Phase::FTUE_Start;
        Phase m_phasesToActivate{};
    };

    // --- Queries ---

    // Without the phases that were completed in the current run, or that need the server while it is offline.
    static int32_t ActivePhases();
    static bool IsPhaseActive(Phase phases) { return (~ActivePhases() & static_cast<int32_t>(phases)) == 0; }
    static bool IsAnyPhaseActive(Phase phases) {
        return (ActivePhases() & static_cast<int32_t>(phases)) != 0;
    }
    // Phases that are completed during a run count at once, but reach the profile when the run ends.
    static bool IsPhaseComplete(Phase phases);
    static bool IsAnyPhaseComplete(Phase phases);
    static bool IsFTUEActive() { return !IsPhaseComplete(Phase::FTUE_Run_With_Sprite); }
    // True for a phase that has begun, but is hidden because the server is offline.
    static bool IsPhaseWaitingForServer(Phase phase);
    static bool IsEventFTUEComplete() { return IsPhaseComplete(Phase::FTUE_Events); }
    static bool GetIsReplayingTutorial() { return NotNull() && Instance()->m_replayingTutorial; }
    static bool GameplayTutorialInProgress() {
        return IsDue(Phase::Tutorial_Gameplay) || GetIsReplayingTutorial();
    }
    static bool ShowGrapplexTutorial() { return IsDue(Phase::Tutorial_Grapplex); }
    static bool ShowJunctionTutorial() { return IsDue(Phase::Tutorial_Junction); }
    static bool ShowBrakkaTutorial() { return IsDue(Phase::Tutorial_Brakka); }
    static bool ShowUmbrikTutorial() { return IsDue(Phase::Tutorial_Umbrik); }
    static bool ShowBossTutorial() { return IsDue(Phase::Tutorial_Boss); }
    static bool ShowCrocanTutorial() { return IsDue(Phase::Tutorial_Crocan); }
    // False for a character that has no tutorial.
    static bool ShowCharacterTutorial(CharacterDefines::Type character);
    // The factor on dash charge during the gameplay tutorial.
    static float GetDashMultiplier() { return NotNull() ? Instance()->m_dashMultiplier : 1; }

    // --- Input locks: the runner ignores these swipes while they are set ---

    struct InputLocks {
        bool Left = false;
        bool Right = false;
        bool Jump = false;
        bool Roll = false;
    };
    static InputLocks& Locks() { return Engine::State<InputLocks>(); }
    static bool LeftDisabled() { return Locks().Left; }
    static bool RightDisabled() { return Locks().Right; }
    static bool JumpDisabled() { return Locks().Jump; }
    static bool RollDisabled() { return Locks().Roll; }
    static void SetLeftDisabled(bool disabled) { Locks().Left = disabled; }
    static void SetRightDisabled(bool disabled) { Locks().Right = disabled; }
    static void SetJumpDisabled(bool disabled) { Locks().Jump = disabled; }
    static void SetRollDisabled(bool disabled) { Locks().Roll = disabled; }

    // --- Changes ---

    // Activates the phases even if they were completed before.
    static void ActivatePhases(int32_t mask, PlayerStateWriter& writer);
    // For developers: starts the phases again, as if they had never been completed.
    static void DebugResetPhases(int32_t mask);
    // Return false if the phase was already active or complete.
    static bool ActivatePhase(PlayerStateWriter& writer, Phase phase);
    static bool ActivatePhase(NonCriticalPlayerStateWriter& writer, Phase phase);
    // Does nothing if the phase is not active, unless forced.
    static void CompletePhase(Phase phase, bool force);
    // Does not wait for the end of the run.
    static void CompletePhaseImmediately(Phase phase, PlayerStateWriter& writer);
    // The same for several phases, as a set of bits.
    static void CompletePhasesImmediately(BitFlags32 phases, PlayerStateWriter& writer);
    // What the end of the current run will book.
    static BitFlags32 PhasesCompletedInRun() {
        return NotNull() ? Instance()->m_pendingCompletedPhases : BitFlags32();
    }
    static void CompleteGrapplexTutorial() { CompletePhase(Phase::Tutorial_Grapplex, false); }
    static void CompleteBrakkaTutorial() { CompletePhase(Phase::Tutorial_Brakka, false); }
    static void CompleteUmbrikTutorial() { CompletePhase(Phase::Tutorial_Umbrik, false); }
    static void CompleteCrocanTutorial() { CompletePhase(Phase::Tutorial_Crocan, false); }
    static void CompleteBossTutorial() { CompletePhase(Phase::Tutorial_Boss, false); }
    // Ends the gameplay tutorial or its replay.
    static void TutorialCompletedThisRun();
    // Makes the next run begin with the gameplay tutorial.
    static void ReplayTutorial();
    static bool IsReplayRequested() { return NotNull() && Instance()->ReplayOfNextRun(); }
    // Lets a requested replay wait for the run after the one that is about to start.
    static void PostponeReplay();
    static void StartTurboChargerFTUE();
    static void ResetFTUETutorials();
    static void SkipFTUETutorials();

    // --- The purchase of the second character ---

    // Tops up the premium rings during this phase, so that the player can afford the cheapest character.
    static void FTUEHackSafetyNet(PlayerStateWriter& writer, BitFlags32 activePhases);
    // The same in its own transaction. The player may have spent the rings on something else.
    static void TopUpRings();
    // Whether the player can pay this price after TopUpRings().
    static bool HelpsToPay(int32_t cost);

    // --- Telemetry: each step of the tutorial is reported once per profile ---

    // Reports a death in the player's first run.
    static void FirstRunTelemetry();
    static bool HasTelemetryEventBeenSent(std::string_view stepid);
    // The next transaction records the step in the profile.
    static void LogFTUITelemetryEvent(const std::string& stepid);
    static void PostTelemetryEvents(PlayerStateWriter& writer);
    void ClearPendingTelemetryEvents() { m_pendingTelemetryEvents.clear(); }

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    static constexpr int32_t LowestCharacterCost = 30;

    void Event_StartRunning();
    void Event_EndRunning(PlayerStateWriter& writer, const std::string& reason);
    void Event_TeamSwapCharacterSelected() { CompletePhase(Phase::Tutorial_Junction, false); }
    void Event_OnUnlockCharacter(PlayerStateWriter& writer);
    void Event_PlayerStateCreated(PlayerStateWriter& writer);
    void Event_PlayerStateMigrated(PlayerStateWriter& writer, const PlayerState& state, int32_t newVersion);
    void Event_PlayerStateLoadComplete(const PlayerState& state);
    void Event_OnPropertyStoreSave(PQPropertyList& properties);
    void Event_OnPropertyStoreLoad(PQPropertyList& properties);

    static void CheckFirstPrizeInInbox();
    static void CheckSecondCharacter();
    // Lets the tutorial's parts of the pages follow the profile.
    static void NotifyPages();
    void ActivateNewPhases(const PlayerState& state) const;
    void MigrateTutorialFlags(PlayerStateWriter& writer, const PlayerState& state) const;

    bool& ReplayOfNextRun();
    static bool IsDue(Phase phase) { return IsPhaseActive(phase) && !IsPhaseComplete(phase); }

    std::vector<PhaseSequenceStep> m_phaseSequences;
    Phase m_intialActiveFTUEPhases{};
    Phase m_phasesThatRequireServer{}; // these count as inactive while the server is offline
    float m_dashMultiplier = 10;
    Ref<FTUEActionTelemetryEvent> m_firstRunDeathTelemetry;
    Ref<FTUEActionTelemetryEvent> m_purchase3rdCharacterTelemetry;
    int32_t m_intialKorrinRingBalance = 5;
    int32_t m_initialGoldRingBalance = 0;
    BitFlags32 m_pendingCompletedPhases; // completed during the current run
    bool m_replayingTutorial = false;
    bool m_replayAfterRun = false; // a replay that waits for the end of the current run
    std::vector<std::string> m_pendingTelemetryEvents;
};

} // namespace Zephrun

template <>
inline constexpr bool platform::isFlagSet<Zephrun::FTUEManager::Phase> = true;
