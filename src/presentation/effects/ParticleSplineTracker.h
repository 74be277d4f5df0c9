#pragma once

#include "core/Platform.h"

namespace Zephrun {

class Character;

// Keeps an effect that belongs to a character on the track's centre line, at ground level and unrotated.
class ParticleSplineTracker : public Component {
    REFLECTED
protected:
    void OnStart() override;
    void OnLate() override; // after the character has moved

private:
    Ref<Character> m_character;
};

} // namespace Zephrun
