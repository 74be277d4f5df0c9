#pragma once

#include "core/Platform.h"
#include "platform/objects/EventList.h"
#include "shell/CharacterDefines.h"

namespace Zephrun {

// The tile of one character in the team builder's carousel.
class CharacterSelectionButton : public Component {
    REFLECTED
public:
    enum class TeamState : int32_t { Uninitialised = 0, InTeam = 1, OutOfTeam = 2 };

    // Puts an owned character into the current slot. For any other, it opens the dialog that sells the
    // character or tells how to unlock it.
    void OnClick();
    CharacterDefines::Type GetCharacter() const { return m_character; }

    // These raise their events only when the state changes.
    void OnTeamAdded() { Enter(TeamState::InTeam, m_onTeamAdded); }
    void OnTeamRemoved() { Enter(TeamState::OutOfTeam, m_onTeamRemoved); }

private:
    void Enter(TeamState state, EventList& event);

    CharacterDefines::Type m_character = CharacterDefines::Type::None;
    TeamState m_teamState = TeamState::Uninitialised;
    EventList m_onTeamAdded;
    EventList m_onTeamRemoved;
};

} // namespace Zephrun
