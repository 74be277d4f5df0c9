#pragma once

#include "core/Platform.h"
#include "platform/particles/ParticleSystem.h"
#include "platform/world/MeshRenderer.h"

namespace Zephrun {

// A short effect for something that the runner has killed, smashed, collected or used. It comes from the
// track's object pools and returns there by itself. Near the runner it moves along, because it would
// otherwise be behind the camera within a few frames.
class ContactEffect : public Component {
    REFLECTED
public:
    // Starts an effect at the object's pose. Returns null if the pool's name is empty or it has none to give.
    static ContactEffect* Play(std::string_view pool, const Object& replaced);
    // Makes the effect show this object's model, and the colour of its particles.
    void CopyLook(const Object& source);

protected:
    void OnPrepare() override;
    void OnFrame() override;

private:
    void Event_ResetToOrigin(const glm::mat4& resetTransform);

    void Launch(const Object& replaced);

    float m_duration = 1;
    float m_forwardShare = 1;  // of the runner's speed
    float m_sidewaysSpeed = 0; // towards the nearer side of the road
    Ref<MeshRenderer> m_copiedModel;
    std::vector<Ref<ParticleSystem>> m_tintedParticles;

    glm::vec3 m_velocity{0};
    float m_timeLeft = 0;
};

} // namespace Zephrun
