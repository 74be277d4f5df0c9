#pragma once

#include "core/Platform.h"

namespace Zephrun {

class Character;

// Keeps a sprite at one of the running character's attach points, also after a team swap.
class SpriteFollow : public Component {
    REFLECTED
public:
    static constexpr int LateOrder = 100; // after the runner has moved, and before the particles
    enum class Target : int32_t { Center = 0, Left = 1, Right = 2, Max = 3 };

    // Does nothing if there is no running character.
    void SetTarget(Target target);
    // Looks up the attach point on the character that is running now.
    void OnTargetChanged();
    // Moves to the attach point at once.
    void ResetTransform();

protected:
    void OnStart() override;
    void OnLate() override;
    void OnDestroy() override;

private:
    void Event_StartRunning() { ResetTransform(); }
    void Event_TeamSwapCharacterSelected() { OnTargetChanged(); }

    Target m_target = Target::Center;
    Ref<Character> m_characterTarget;
    Ref<Object> m_spriteTarget;
};

} // namespace Zephrun
