#pragma once

#include "platform/objects/Object.h"
#include "platform/physics/Volume.h"

#include <vector>

namespace platform {

class Body;

// A volume that others can touch. It follows its object; below a Body it also touches what lies on the way of
// a step. Components of its object hear of contacts when they list one of these operations:
//
//     void OnContactBegin(Collider& other);
//     void OnContactEnd(Collider& other);
//
// Both come during the physics step. Colliders of one body do not touch each other. What is switched off
// inside another one ends no contact; what is switched on there begins one.
class Collider : public Component {
    REFLECTED
public:
    const glm::vec3& Center() const { return m_center; }
    void SetCenter(const glm::vec3& center);

    Volume WorldVolume() const;
    // From inside, a ray hits at once.
    bool IsHitByRay(const glm::vec3& from, const glm::vec3& direction, float length) const;

protected:
    void OnEnable() override;
    void OnDisable() override;

    void OnParentChanged() override;

    // For heirs: the form in the world, without its place, of an object of this scale; and when it has
    // changed.
    virtual Volume ScaledVolume(const glm::vec3& scale) const = 0;
    void InvalidateShape() { m_isShapeValid = false; }

    glm::vec3 m_center{0};

private:
    friend class Physics;

    // Another collider that this one touches.
    struct ActiveContact {
        Ref<Collider> Other;
        std::uint32_t Activation; // the contact is over without a word when the other one was off meanwhile
        std::uint64_t LastStep;
    };
    struct Listener {
        Ref<Component> Target;
        const Member* Begin;
        const Member* End;
    };

    bool IsPresent() const { return IsActiveAndEnabled() && !IsMarkedForDestruction(); }
    void Refresh();
    void RefreshListeners();
    glm::vec3 Displacement() const;
    void Notify(Collider& other, const Member* Listener::*operation);

    Volume m_volume;
    Aabb m_bounds;
    bool m_isShapeValid = false;
    std::uint32_t m_seenPoseVersion = 0;
    std::uint32_t m_activation = 0; // counts how often this was switched on
    Ref<Body> m_body;
    std::vector<ActiveContact> m_activeContacts;
    std::vector<Listener> m_listeners;
    std::uint64_t m_newestComponentSeen = 0; // the age of the last of its object's components
};

} // namespace platform
