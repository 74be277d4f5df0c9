#include "platform/physics/Collider.h"

#include "platform/Errors.h"
#include "platform/objects/Guarded.h"
#include "platform/physics/Body.h"
#include "platform/physics/Physics.h"

namespace platform {

DESCRIBE(Collider, Component, center, SetCenter, m_center)

void Collider::SetCenter(const glm::vec3& center) {
    m_center = center;
    InvalidateShape();
}

void Collider::OnEnable() {
    ++m_activation;
    OnParentChanged();
    Physics::All().Colliders.push_back(this);
}

void Collider::OnDisable() {
    m_activeContacts.clear();
    std::erase(Physics::All().Colliders, this);
}

void Collider::OnParentChanged() { m_body = Owner().GetInAncestors<Body>(Object::Include::Inactive); }

// Listeners or a body may be added to the object after the collider, so search again when there
// is a new component.
void Collider::OnPrepare() {
    m_listeners.reserve(2);
    m_activeContacts.reserve(8);
}

void Collider::RefreshListeners() {
    const std::uint64_t newest = Owner().Components().back()->CreationIndex();
    if (std::exchange(m_newestComponentSeen, newest) == newest) return;
    OnParentChanged();
    m_listeners.clear();
    for (const auto& component : Owner().Components()) {
        const ClassInfo& info = component->Class();
        const Listener listener{component.get(), info.FindOperation("OnContactBegin", 1),
                                info.FindOperation("OnContactEnd", 1)};
        if (listener.Begin || listener.End) m_listeners.push_back(listener);
    }
    if (!m_listeners.empty()) m_activeContacts.reserve(8);
}

Volume Collider::WorldVolume() const {
    Volume volume = ScaledVolume(glm::abs(Owner().Scale()));
    volume.Center = Owner().PointToWorld(m_center);
    volume.Rotation = Owner().Rotation() * volume.Rotation;
    return volume;
}

void Collider::Refresh() {
    RefreshListeners();
    if (m_isShapeValid && Owner().PoseVersion() == m_seenPoseVersion) return;
    m_volume = WorldVolume();
    m_bounds = m_volume.Bounds();
    m_seenPoseVersion = Owner().PoseVersion();
    m_isShapeValid = true;
}

glm::vec3 Collider::Displacement() const { return m_body ? m_body->Displacement() : glm::vec3(0); }

bool Collider::IsHitByRay(const glm::vec3& from, const glm::vec3& direction, float length) const {
    return WorldVolume().IsHitByRay(from, glm::normalize(direction) * length);
}

void Collider::Notify(Collider& other, const Member* Listener::*operation) {
    const Argument argument = Argument::Of(other);
    for (std::size_t i = 0; i < m_listeners.size(); ++i) {
        const Member* member = m_listeners[i].*operation;
        Component* target = m_listeners[i].Target.Get();
        if (!member || !target) continue;
        RunGuarded(*target, member->Name, [&] {
            if (!member->Operation->Accepts({&argument, 1}))
                throw TypeMismatchError("a contact listener must take a Collider&");
            member->Operation->Call(target, member->Pointer, &argument, nullptr);
        });
    }
}

} // namespace platform
