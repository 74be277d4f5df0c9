#pragma once

#include "core/Platform.h"

namespace platform {
class Camera;
class MeshRenderer;
} // namespace platform

namespace Zephrun {

class Character;

// Keeps a blob shadow on the track below its character, also during a jump. Over a gap and on a rail there
// is none.
// Author its renderers disabled, or a character that starts hidden keeps its shadow.
class CharacterShadow : public Component {
    REFLECTED
public:
    // Runs after the runner and the camera have moved.
    static constexpr int LateOrder = 100;

    void EnableRenderer(bool value);

protected:
    void OnStart() override;
    void OnLate() override;

private:
    float m_shadowBias = 0.1f; // the distance by which it is moved towards the camera
    Ref<Character> m_character;
    bool m_renderShadow = false;
    float m_strength = 0; // 0 to 1
    std::vector<Ref<platform::MeshRenderer>> m_renderers;
    Ref<platform::Camera> m_camera; // cached, because finding it searches all scenes
};

} // namespace Zephrun
