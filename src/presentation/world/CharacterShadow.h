#pragma once

#include "core/Platform.h"

namespace platform {
class MeshRenderer;
}

namespace Zephrun {

class Character;

// Keeps a blob shadow on the track below its character, also during a jump. Over a gap there is none.
// PENDING: SpriteDebugRender, HiResMaterialLoader, facecamera. These render helpers belong beside this class.
class CharacterShadow : public Component {
    REFLECTED
public:
    void EnableRenderer(bool value);

protected:
    void OnStart() override;
    void OnLate() override;

private:
    float m_shadowBias = 0.1f; // the distance by which it is moved towards the camera
    Ref<Character> m_character;
    bool m_renderShadow = false;
    std::vector<Ref<platform::MeshRenderer>> m_renderers;
};

} // namespace Zephrun
