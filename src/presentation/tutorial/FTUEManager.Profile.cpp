#include "presentation/tutorial/FTUEManager.h"

#include "core/events/PQEventDispatch.h"
#include "core/save/PQPropertyList.h"
#include "profile/PlayerStateWriter.h"
#include "profile/ladder/FeatureUnlockManager.h"
#include "profile/ladder/ProgressLadderManager.h"

namespace Zephrun {
namespace {

using Phase = FTUEManager::Phase;

constexpr std::string_view FTUEEventListCount = "FTUEEventListCount";
constexpr std::string_view FTUEEventListName = "FTUEEvent{0}";

template <class... Phases>
constexpr int32_t Mask(Phases... phases) {
    return (static_cast<int32_t>(phases) | ...);
}

constexpr int32_t spritePhases =
    Mask(Phase::FTUE_Sprite_Get_First_Drop, Phase::FTUE_Sprite_Equip_First_sprite,
         Phase::FTUE_Run_With_Sprite, Phase::FTUE_Sprite_Get_Second_Drop);

bool IsNeitherActiveNorComplete(const PlayerState& state, Phase phase) {
    return !((state.ActiveFTUEPhases | state.CompletedFTUEPhases) & static_cast<int32_t>(phase));
}

} // namespace

void FTUEManager::Event_PlayerStateCreated(PlayerStateWriter& writer) {
    writer.PlayerState.SetActiveFTUEPhases(static_cast<int32_t>(m_intialActiveFTUEPhases));
    writer.PlayerState.SetCompletedFTUEPhases(0);
    writer.PlayerState.AddFreeKorrinRings(m_intialKorrinRingBalance);
    writer.PlayerState.AddRings(m_initialGoldRingBalance);
    m_pendingCompletedPhases.Clear();
}

// --- Repairs after loading ---

void FTUEManager::NotifyPages() {
    PQEventDispatch::GenerateEvent(EventNames::OnPhaseComplete);
    PQEventDispatch::GenerateEvent(EventNames::OnPhaseStart);
}

void FTUEManager::Event_PlayerStateLoadComplete(const PlayerState& state) {
    NotifyPages();
    ClearPendingTelemetryEvents();
    ActivateNewPhases(state);

    const int32_t level = ProgressLadderManager::GetLevelForXp(state.ProgressLadderAnimatedXPAmount);
    if (IsNeitherActiveNorComplete(state, Phase::FTUE_Events) &&
        level >= FeatureUnlockManager::GetFeatureUnlockLevelByName("Events")) {
        PlayerStateWriter writer("FTUE Locked Events Fix");
        ActivatePhases(static_cast<int32_t>(Phase::FTUE_Events), writer);
        writer.Dispose();
    }
    if (IsNeitherActiveNorComplete(state, Phase::FTUE_Sprite_Get_First_Drop) &&
        level + 1 >= FeatureUnlockManager::GetFeatureUnlockLevelByName("Sprites")) {
        PlayerStateWriter writer("FTUE Locked Sprites Fix");
        writer.PlayerState.SetCompletedFTUEPhases(state.CompletedFTUEPhases | spritePhases);
        writer.Dispose();
    }
    TopUpRings();
}

void FTUEManager::ActivateNewPhases(const PlayerState& state) const {
    const int32_t missing =
        static_cast<int32_t>(m_intialActiveFTUEPhases) & ~state.CompletedFTUEPhases & ~state.ActiveFTUEPhases;
    if (missing == 0) return;
    PlayerStateWriter writer("FTUE activate new phases");
    ActivatePhases(missing, writer);
    writer.Dispose();
}

// --- Migration of older formats ---

void FTUEManager::Event_PlayerStateMigrated(PlayerStateWriter& writer, const PlayerState& state,
                                            int32_t newVersion) {
    if (newVersion == 3) return MigrateTutorialFlags(writer, state);
    if (newVersion == 4) {
        constexpr int32_t unusedPhases = 0x200 | 0x400 | 0x800;
        int32_t active = state.ActiveFTUEPhases & ~unusedPhases;
        if (active & Mask(Phase::FTUE_Run_With_Sprite)) {
            active &= ~Mask(Phase::FTUE_Run_With_Sprite);
            active |= Mask(Phase::FTUE_Sprite_Get_Second_Drop);
        }
        writer.PlayerState.SetActiveFTUEPhases(active);
    }
    if (newVersion == 6 && state.FTUEMission > 1) {
        constexpr int32_t passed = Mask(Phase::FTUE_Inbox_First_Prize, Phase::FTUE_Character_Purchase,
                                        Phase::FTUE_Run_With_Second_Character);
        writer.PlayerState.SetActiveFTUEPhases(state.ActiveFTUEPhases & ~passed);
        writer.PlayerState.SetCompletedFTUEPhases(state.CompletedFTUEPhases | passed);
    }
}

// Older formats had one flag for each tutorial. The current mission tells how far the player has come.
void FTUEManager::MigrateTutorialFlags(PlayerStateWriter& writer, const PlayerState& state) const {
    using enum Phase;
    const auto complete = [&writer](std::initializer_list<Phase> phases) {
        for (const Phase phase : phases) CompletePhaseImmediately(phase, writer);
    };
    if (state.FTUEState.contains("FTUE_Final")) {
        constexpr int32_t wholeTutorial = 0x1FF | Mask(Tutorial_Gameplay, Tutorial_Junction);
        writer.PlayerState.SetActiveFTUEPhases(0);
        writer.PlayerState.SetCompletedFTUEPhases(wholeTutorial);
        return;
    }
    writer.PlayerState.SetActiveFTUEPhases(static_cast<int32_t>(m_intialActiveFTUEPhases));
    writer.PlayerState.SetCompletedFTUEPhases(0);
    const int32_t mission = state.FTUEMission;
    if (state.GameplayTutorialComplete == 0 || mission <= 0) return;

    complete({FTUE_Start, Tutorial_Gameplay});
    if (mission == 1) {
        constexpr int32_t firstCharacter = 1;
        if (state.CharacterUnlocks & ~firstCharacter)
            complete({FTUE_Inbox_First_Prize, FTUE_Character_Purchase});
        else if (state.KorrinRings() >= LowestCharacterCost)
            complete({FTUE_Inbox_First_Prize});
        return;
    }
    complete(
        {FTUE_Inbox_First_Prize, FTUE_Character_Purchase, FTUE_Run_With_Second_Character, Tutorial_Junction});
    if (mission == 2) {
        if (state.SpriteInventoryState.empty()) return;
        complete({FTUE_Sprite_Get_First_Drop});
        if (std::ranges::any_of(state.SpriteSlots, [](int32_t index) { return index != -1; }))
            complete({FTUE_Sprite_Equip_First_sprite});
        return;
    }
    complete({FTUE_Sprite_Get_First_Drop, FTUE_Sprite_Equip_First_sprite, FTUE_Run_With_Sprite});
    if (state.BrakkaTutorialComplete) complete({Tutorial_Brakka});
    if (state.GrapplexTutorialComplete != 0) complete({Tutorial_Grapplex});
}

// --- Telemetry steps that have not reached the profile yet ---

void FTUEManager::Event_OnPropertyStoreSave(PQPropertyList& properties) {
    const auto count = static_cast<int32_t>(m_pendingTelemetryEvents.size());
    properties.AddProperty(FTUEEventListCount, count);
    for (int32_t index = 0; index < count; ++index)
        properties.AddProperty(Format(FTUEEventListName, index), m_pendingTelemetryEvents[index]);
}

void FTUEManager::Event_OnPropertyStoreLoad(PQPropertyList& properties) {
    ClearPendingTelemetryEvents();
    const int32_t count = properties.AsInt(FTUEEventListCount);
    // The count of a damaged file can be far too high.
    for (int32_t index = 0; index < count; ++index) {
        const std::string name = Format(FTUEEventListName, index);
        if (!properties.PropertyValid(name)) return;
        m_pendingTelemetryEvents.push_back(properties.AsString(name));
    }
}

} // namespace Zephrun
