#pragma once

#include "content/rings/Ring.h"
#include "platform/data/Asset.h"

namespace Zephrun {

// The tuning of rings and orbs. It is loaded from "Assets/Zephrun.Rings.Settings" on first use.
class Settings : public Asset {
    REFLECTED
public:
    static constexpr std::string_view Namespace = "Zephrun.Rings";

    static const Settings& Instance();

    // The default distance between the rings of an authored streak.
    static float Spacing() { return std::max(0.1f, Instance().m_ringSpacing); }
    // The height of a ring above the road.
    static float Offset() { return Instance().m_ringYOffset; }
    static float StreakCullDistance() { return Instance().m_streakCullDistance; }
    static float RingCullDistance() { return Instance().m_ringCullDistance; }
    static glm::vec3 Scale(Ring::Type type);
    static float AnimationSpeed(Ring::Type type); // frames per second

private:
    void Reset();

    float m_ringSpacing = 1.5f;
    float m_ringYOffset = 0.4f;
    float m_streakCullDistance = 200;
    float m_ringCullDistance = 50;
    // Both are indexed by Ring::Type. A type without an entry has the value 0.
    std::vector<glm::vec3> m_ringScale;
    std::vector<float> m_animationSpeed;
};

} // namespace Zephrun
