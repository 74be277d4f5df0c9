#pragma once

#include "runner/character/Character.h"

namespace Zephrun {

// The three characters of a run, indexed by lane. The one in the middle runs.
// PENDING: Team, CharacterSwapController. The team swap and the lane selection are missing.
// PENDING: Team, CameraController. The cameras' follow target is missing.
// PENDING: Team, ReviveDialog, BonusReviveController, VipManager. Revives are missing.
class Team : public MonoSingleton<Team> {
    REFLECTED
public:
    static constexpr std::size_t Slots = 3;

    // Returns null if there is no team or no running character.
    static Character* RunningCharacter() { return Instance() ? Instance()->CurrentCharacter() : nullptr; }
    Character* CurrentCharacter() const { return m_characters[1].m_character.Get(); }
    CharacterDefines::Type CurrentCharacterType() const { return m_characters[1].m_type; }
    CharacterDefines::Type GetCharacterType(TrackPiece::Lane lane) const {
        return m_characters[static_cast<std::size_t>(lane)].m_type;
    }
    // Returns `Any` for a character that is not in the team.
    TrackPiece::Lane getStartLane(const Character& character) const;

    // A null object leaves its slot unchanged.
    void InitialiseCharacters(const std::array<Object*, Slots>& objects,
                              const std::array<CharacterDefines::Type, Slots>& types);

    // PENDING: Team, Vendor. Always false.
    bool CanRevive(bool /*advert*/) const { return false; }

private:
    struct CharacterData {
        CharacterDefines::Type m_type = CharacterDefines::Type::None;
        Ref<Character> m_character;
    };
    std::array<CharacterData, Slots> m_characters;
};

} // namespace Zephrun
