#include "runner/animation/CharacterCues.h"

#include "core/events/PQEventDispatch.h"
#include "profile/PlayerStateWriter.h"
#include "runner/animation/Cue.h"
#include "runner/character/Character.h"
#include "shell/flow/GameFlow.h"

namespace Zephrun {

DESCRIBE(CharacterCues, Component, Event_StartRunning, Event_EndRunning)

void CharacterCues::Initialise(Character& character) {
    m_character = &character;
    m_isInRun = GameFlow::RunInProgress(); // a team swap makes characters in the middle of a run
    for (Cue* cue : Owner().GetAllInSubtree<Cue>(Object::Include::Inactive)) m_cues.emplace_back(cue);
    PQEventDispatch::RegisterInterest(EventNames::StartRunning, this);
    PQEventDispatch::RegisterInterest(EventNames::EndRunning, this);
}

void CharacterCues::OnDestroy() { PQEventDispatch::UnregisterAllInterests(this); }

void CharacterCues::OnParameterSet(int32_t hash, float value) {
    for (const Ref<Cue>& cue : m_cues) {
        // A reset writes other parameters first, such as the end of a dash, which must not fire cues.
        if (hash == AnimatorParameter::On_Reset) cue->CancelFiring();
        cue->OnParameterSet(hash, value);
    }
}

void CharacterCues::OnFrame() {
    for (const Ref<Cue>& cue : m_cues) {
        if (m_isInRun)
            cue->Update(m_character->MainTrackMovementController());
        else
            cue->TurnOff();
    }
}

void CharacterCues::Event_StartRunning() { m_isInRun = true; }

void CharacterCues::Event_EndRunning(PlayerStateWriter&, const std::string&) { m_isInRun = false; }

} // namespace Zephrun
