#pragma once

#include "core/Platform.h"
#include "platform/objects/Engine.h"
#include "shell/CharacterDefines.h"

namespace Zephrun {

class PlayerStateWriter;

// The tutorial (first-time user experience), which guides new players through their first runs.
// PENDING: FTUEManager. There is no tutorial yet. The two phases that open a feature of the XP ladder are
// recorded in the profile and complete as soon as they are activated. Every other phase counts as complete.
class FTUEManager {
public:
    // Single bits; a value may also be a mask of several phases.
    enum class Phase : int32_t {
        FTUE_Start = 1,
        FTUE_Inbox_First_Prize = 2,
        FTUE_Character_Purchase = 4,
        FTUE_Run_With_Second_Character = 8,
        FTUE_Sprite_Get_First_Drop = 16,
        FTUE_Sprite_Equip_First_sprite = 32,
        FTUE_Run_With_Sprite = 64,
        FTUE_Sprite_Get_Second_Drop = 128,
        FTUE_Events = 256,
        FTUE_TurboCharger = 512,
        Tutorial_Gameplay = 0x100000,
        Tutorial_Brakka = 0x200000,
        Tutorial_Junction = 0x400000,
        Tutorial_Grapplex = 0x800000,
        Tutorial_Umbrik = 0x1000000,
        Tutorial_Boss = 0x2000000,
        Tutorial_Crocan = 0x4000000,
    };

    // --- Queries ---

    static int32_t ActivePhases();
    static bool IsPhaseActive(Phase phases) { return (~ActivePhases() & static_cast<int32_t>(phases)) == 0; }
    static bool IsAnyPhaseActive(Phase phases) {
        return (ActivePhases() & static_cast<int32_t>(phases)) != 0;
    }
    static bool IsPhaseComplete(Phase phases) {
        return (~CompletedPhases() & static_cast<int32_t>(phases)) == 0;
    }
    static bool IsAnyPhaseComplete(Phase phases) {
        return (CompletedPhases() & static_cast<int32_t>(phases)) != 0;
    }
    static bool IsFTUEActive() { return !IsPhaseComplete(Phase::FTUE_Run_With_Sprite); }
    static bool IsEventFTUEComplete() { return IsPhaseComplete(Phase::FTUE_Events); }
    static bool GetIsReplayingTutorial() { return false; }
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
    static bool ShowCharacterTutorial(CharacterDefines::Type character) {
        using Type = CharacterDefines::Type;
        return (character == Type::Brakka && ShowBrakkaTutorial()) ||
               (character == Type::Crocan && ShowCrocanTutorial()) ||
               (character == Type::Umbrik && ShowUmbrikTutorial());
    }
    // The factor on dash charge during the gameplay tutorial.
    static float GetDashMultiplier() { return 10; }

    // --- Input locks: the runner ignores these swipes while they are set ---

    static bool LeftDisabled() { return Locks().Left; }
    static bool RightDisabled() { return Locks().Right; }
    static bool JumpDisabled() { return Locks().Jump; }
    static bool RollDisabled() { return Locks().Roll; }
    static void SetLeftDisabled(bool disabled) { Locks().Left = disabled; }
    static void SetRightDisabled(bool disabled) { Locks().Right = disabled; }
    static void SetJumpDisabled(bool disabled) { Locks().Jump = disabled; }
    static void SetRollDisabled(bool disabled) { Locks().Roll = disabled; }

    // --- Changes ---

    // Returns false if the phase was already active or complete.
    static bool ActivatePhase(PlayerStateWriter& writer, Phase phase);
    // PENDING: FTUEManager. These commands do nothing.
    static void CompletePhase(Phase /*phase*/, bool /*force*/) {}
    static void CompletePhaseImmediately(Phase /*phase*/, PlayerStateWriter& /*writer*/) {}
    static void CompleteGrapplexTutorial() { CompletePhase(Phase::Tutorial_Grapplex, false); }
    static void TutorialCompletedThisRun() {}
    static void ReplayTutorial() {}
    static void StartTurboChargerFTUE() {}
    // Reports a death in the player's first run.
    static void FirstRunTelemetry() {}
    // Records in the profile the tutorial steps that were reported since the last transaction.
    static void PostTelemetryEvents(PlayerStateWriter& /*writer*/) {}

private:
    struct InputLocks {
        bool Left = false;
        bool Right = false;
        bool Jump = false;
        bool Roll = false;
    };

    static int32_t CompletedPhases();
    static InputLocks& Locks() { return Engine::State<InputLocks>(); }
    static bool IsDue(Phase phase) { return IsPhaseActive(phase) && !IsPhaseComplete(phase); }
};

} // namespace Zephrun
