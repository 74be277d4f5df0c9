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
    // The vertical field of view for the window's shape. A narrow window shows more above and below, so that
    // all lanes stay in the picture.
    float getFieldOfView() const;

    float m_fieldOfView = 90;     // vertical, in degrees, in a window that is not narrower than the layouts
    BitFlags32 m_characterFilter; // one bit per character type
};

} // namespace Zephrun
