#pragma once

#include "core/pooling/vxPrefabPool.h"

namespace platform {
class ParticleSystem;
}

namespace Zephrun {

// A piece of landscape beside the main track. Its object stays active while pooled; only its renderers,
// animations and particle systems are switched on and off.
class ScenicSegment : public Component {
    REFLECTED
public:
    enum class Type { Straight = 0, TurnLeft = 1, TurnRight = 2, Fork = 3, Start = 4 };
    static constexpr int TypeCount = 5;

    // The number of main track segments that it covers.
    int Length() const;
    Type ScenicType() const { return m_type; }

    void ActivateScenic() { Show(true); }
    void DeactivateScenic() { Show(false); }

    const vxPrefabPool::PoolIdentifier& Pool() const { return m_pool; }
    void SetPool(const vxPrefabPool::PoolIdentifier& pool) { m_pool = pool; }

protected:
    void OnCreate() override;

private:
    void Show(bool shown);

    Type m_type = Type::Straight;
    std::vector<Ref<Component>> m_toggledComponents;
    std::vector<Ref<platform::ParticleSystem>> m_particles;
    vxPrefabPool::PoolIdentifier m_pool; // set on a model: the pool of its copies
};

} // namespace Zephrun
