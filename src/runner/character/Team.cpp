#include "runner/character/Team.h"

namespace Zephrun {

DESCRIBE(Team, MonoSingleton<Team>)

TrackPiece::Lane Team::getStartLane(const Character& character) const {
    for (std::size_t slot = 0; slot < Slots; ++slot) {
        if (m_characters[slot].m_character == &character) return static_cast<TrackPiece::Lane>(slot);
    }
    return TrackPiece::Lane::Any;
}

void Team::InitialiseCharacters(const std::array<Object*, Slots>& objects,
                                const std::array<CharacterDefines::Type, Slots>& types) {
    for (std::size_t slot = 0; slot < Slots; ++slot) {
        if (!objects[slot]) continue;
        objects[slot]->SetParent(&Owner());
        Character* character = objects[slot]->GetInSubtree<Character>(Object::Include::Inactive);
        m_characters[slot] = {types[slot], character};
        if (character) character->SetCharType(types[slot]);
    }
}

} // namespace Zephrun
