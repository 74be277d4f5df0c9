#pragma once

#include "core/Platform.h"
#include "core/flags/BitFlags32.h"

namespace platform {
class MeshRenderer;
}

namespace Zephrun {

class Character;

struct InvincibilityParameters {
    REFLECTED_RECORD
    float m_invincibleTimer = 4; // seconds
};

// Anywhere in a character's tree, replaces the default invincibility parameters for that character.
class InvincibilityParametersOverride : public Component {
    REFLECTED
public:
    InvincibilityParameters m_invincibilityParameters;
};

// The short time after a stumble or a revive in which nothing hurts the character. The character blinks
// meanwhile.
class Invincibility {
public:
    REFLECTED_RECORD

    void Initialise(Character& character);
    void Update(float timeDelta);
    // Ends the invincibility and shows the character.
    void Reset();

    bool Invincible() const { return m_flags.IsSet(InvincibleFlag); }
    // Setting it again does not extend the time.
    void SetInvincible(bool invincible);

    // True during the invincibility of a revive, in which the runner jumps gaps by itself.
    bool JustRespawned = false;

private:
    enum Flags : int32_t { InvincibleFlag = 1, PlayerHidden = 2 };

    void UpdateFlash(float timeDelta);
    void SetPlayerHidden(bool hidden);

    BitFlags32 m_flags;
    float m_invincibleTimer = 0;
    float m_flashTimer = 0;
    const InvincibilityParameters* m_parameters = nullptr;
    // A model consists of many meshes. All those in this object's subtree blink together. The default is the
    // character's visible model.
    Ref<Object> m_playerMesh;
    std::vector<Ref<platform::MeshRenderer>> m_renderers;
};

} // namespace Zephrun
