#pragma once

#include "core/flags/BitFlags32.h"
#include "shell/CharacterDefines.h"

namespace Zephrun {

// A pose and a field of view that the run camera can copy. A mover or an animation moves its object.
class CameraProxy : public Component {
    REFLECTED
public:
    bool isCharacterSupported(CharacterDefines::Type character) const {
        return m_characterFilter.IsIndexSet(static_cast<int32_t>(character));
    }
    float getFieldOfView() const { return m_fieldOfView; }

    float m_fieldOfView = 90;     // vertical, in degrees
    BitFlags32 m_characterFilter; // one bit per character type
};

} // namespace Zephrun
