#pragma once

#include "core/Platform.h"

namespace Zephrun {

class Character;
class Cue;
class PlayerStateWriter;

// Drives the cues below its object from the character's animator parameters and movement state. Outside a
// run all cues are off.
class CharacterCues : public Component {
    REFLECTED
public:
    // After the ring streaks and before the cues' watchers, so that a ring is shown in the same frame.
    static constexpr int FrameOrder = -5;

    void Initialise(Character& character);
    void OnParameterSet(int32_t hash, float value);

protected:
    void OnDestroy() override;
    void OnFrame() override;

private:
    void Event_StartRunning();
    void Event_EndRunning(PlayerStateWriter& writer, const std::string& reason);

    Ref<Character> m_character;
    std::vector<Ref<Cue>> m_cues;
    bool m_isInRun = false;
};

} // namespace Zephrun
