#pragma once

#include "core/events/FastAction.h"
#include "core/systems/MonoSingleton.h"
#include "runner/character/Character.h"
#include "store/catalogue/VendorProduct.h"

namespace Zephrun {

// The three characters of a run, indexed by lane. The one in the middle runs. The team also carries the
// cameras' follow target and has the rules for revives.
class Team : public MonoSingleton<Team> {
    REFLECTED
public:
    static constexpr std::size_t Slots = 3;
    static constexpr int32_t UnselectedIndex = -1;
    enum class SwapState { None = 0, Starting = 1, Selecting = 2, Ending = 3 };
    using CostType = VendorProduct::ProductCost::Type;

    // --- Slots ---

    // Returns null if there is no team or no running character.
    static Character* RunningCharacter() { return Instance() ? Instance()->CurrentCharacter() : nullptr; }
    Character* CurrentCharacter() const { return m_characters[1].m_character.Get(); }
    CharacterDefines::Type CurrentCharacterType() const { return m_characters[1].m_type; }
    CharacterDefines::Type GetCharacterType(TrackPiece::Lane lane) const {
        return m_characters[static_cast<std::size_t>(lane)].m_type;
    }
    // Both return `Any` for a character that is not in the team.
    TrackPiece::Lane getStartLane(const CharacterBase& character) const;
    TrackPiece::Lane getStartLane(CharacterDefines::Type characterType) const;

    // A null object leaves its slot unchanged.
    void InitialiseCharacters(const std::array<Object*, Slots>& objects,
                              const std::array<CharacterDefines::Type, Slots>& types);
    void ResetCurrentCharacters();
    // Takes the cameras' follow target back from the running character, which may then be destroyed.
    void retrieveCameraDummy();

    // --- Revives ---

    bool m_offersRevives = true; // whether a death opens the dialog "revive"
    bool CanRevive(bool advert) const;
    bool CanReviveWithRV() const;
    // Whether the runner could be revived for an advert if one was ready.
    bool AcceptsAdvertForRevive() const;
    bool CanVipRevive() const;
    void Revive(bool advert, std::optional<CostType> type, int32_t cost);
    void CompletePaidRevive(CostType type, int32_t cost);
    void FreeRevive(std::string_view reason);
    bool VideoReviveAlwaysAppears() const { return m_videoReviveAlwaysAppears; }

    // --- The team swap ---

    int32_t SelectedSlot() const { return m_selectedIndex; }
    SwapState TeamSwapState() const { return m_swapState; }
    // Ignored while a swap is in progress.
    void StartTeamSwap();
    // Records the player's choice. Only a choice in the state `Selecting` counts.
    static void SwitchCharacter(TrackPiece::Lane lane);
    static void SwitchCharacter(int32_t lane) { SwitchCharacter(static_cast<TrackPiece::Lane>(lane)); }
    // An animation has reached the freeze frame. The swap waits for this and for the choice.
    void FreezeGame() { m_waitingForFreeze = false; }
    // Animations may call it; the swap does not wait for it.
    void FinishedTransitionAnim() {}
    // After the wait, the side members drop back and the player steers again. It is meant for animations.
    void StartTeamMatesLeaving(float waitTime);

    int32_t laneSelection = 1;                    // the slot whose character runs
    FastAction<> m_transitionOnAnimationFinished; // the chosen character has taken the middle slot

protected:
    void OnStart() override;

private:
    struct CharacterData {
        CharacterDefines::Type m_type = CharacterDefines::Type::None;
        Ref<Character> m_character;
    };

    void Event_StartTeamSwap();
    void Event_EndRunning(PlayerStateWriter& writer, const std::string& reason);
    void SwapCharacterSlots(TrackPiece::Lane first, TrackPiece::Lane second);
    void AttachCameraDummy();
    void ResurrectCurrentCharacter();

    Routine Swap();
    Routine LineUp();
    Routine WaitForSelection();
    TrackPiece::Lane SettleChoice();
    Routine LoadNextZone();
    void ReloadMembers();
    void HandOverTo(TrackPiece::Lane choice);
    void AbandonSwap();
    Routine TeamMatesLeave(float waitTime);
    bool HasMember(int32_t slot) const;
    // Calls action(character, lane) for each slot that holds a character.
    template <class Action>
    void ForEachMember(Action action);

    RoutineHandle m_swap;
    SwapState m_swapState = SwapState::None;
    std::array<CharacterData, Slots> m_characters;
    int32_t m_selectedIndex = UnselectedIndex;
    bool m_waitingForFreeze = false;
    Ref<Object> m_cameraDummy;
    float m_freezeFrameMinimumDuration = 1;
    bool m_videoReviveAlwaysAppears = false;
};

} // namespace Zephrun
