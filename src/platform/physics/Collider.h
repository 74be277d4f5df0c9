#pragma once

#include "platform/objects/Object.h"
#include "platform/physics/Volume.h"

#include <vector>

namespace platform {

class Body;

// A volume that detects contacts and follows its object. In the subtree of a Body it is swept along each
// step's movement. Components on the same object are notified if they list one of these operations:
//
//     void OnContactBegin(Collider& other);
//     void OnContactEnd(Collider& other);
//
// Both are called during the physics step. Colliders of the same body do not touch each other. Disabling a
// collider inside another one does not call OnContactEnd; enabling it there calls OnContactBegin.
class Collider : public Component {
    REFLECTED
public:
    const glm::vec3& center() const { return m_center; }
    void SetCenter(const glm::vec3& center);

    Volume WorldVolume() const;
    // A ray that starts inside the collider counts as a hit.
    bool IsHitByRay(const glm::vec3& from, const glm::vec3& direction, float length) const;

protected:
    void OnPrepare() override;
    void OnEnable() override;
    void OnDisable() override;

    void OnParentChanged() override;

    // Returns the shape for an object with this scale, without position. Subclasses call InvalidateShape()
    // when it changes.
    virtual Volume ScaledVolume(const glm::vec3& scale) const = 0;
    void InvalidateShape() { m_isShapeValid = false; }

    glm::vec3 m_center{0};

private:
    friend class Physics;

    // An ongoing contact with another collider.
    struct ActiveContact {
        Ref<Collider> Other;
        std::uint32_t Activation; // if the other collider was disabled since, the contact ends silently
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
    std::uint32_t m_activation = 0; // incremented each time the collider is enabled
    Ref<Body> m_body;
    std::vector<ActiveContact> m_activeContacts;
    std::vector<Listener> m_listeners;
    std::uint64_t m_newestComponentSeen = 0; // the CreationIndex() of the object's last component
};

} // namespace platform
