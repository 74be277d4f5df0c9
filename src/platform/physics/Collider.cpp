#include "platform/physics/Collider.h"

#include "platform/Errors.h"
#include "platform/objects/Guarded.h"
#include "platform/physics/Body.h"
#include "platform/physics/Physics.h"

namespace platform {

DESCRIBE(Collider, Component, m_center)

void Collider::SetCenter(const glm::vec3& center) {
    m_center = center;
    Reshape();
}

void Collider::OnEnable() {
    ++m_activation;
    OnParentChanged();
    Physics::All().Colliders.push_back(this);
}

void Collider::OnDisable() {
    m_touches.clear();
    std::erase(Physics::All().Colliders, this);
}

void Collider::OnParentChanged() { m_body = Owner().GetAbove<Body>(Object::Include::Inactive); }

// A listener or a body may join the object after this.
void Collider::MeetNeighbours() {
    const std::uint64_t youngest = Owner().Components().back()->Age();
    if (std::exchange(m_youngestMet, youngest) == youngest) return;
    OnParentChanged();
    m_listeners.clear();
    for (const auto& component : Owner().Components()) {
        const ClassInfo& info = component->Class();
        const Listener listener{component.get(), info.FindOperation("OnContactBegin", 1),
                                info.FindOperation("OnContactEnd", 1)};
        if (listener.Begin || listener.End) m_listeners.push_back(listener);
    }
}

Volume Collider::InWorld() const {
    Volume volume = Shape(glm::abs(Owner().Scale()));
    volume.Center = Owner().PointToWorld(m_center);
    volume.Rotation = Owner().Rotation() * volume.Rotation;
    return volume;
}

void Collider::Refresh() {
    MeetNeighbours();
    if (m_isShaped && Owner().PoseVersion() == m_seenPose) return;
    m_volume = InWorld();
    m_bounds = m_volume.Surrounding();
    m_seenPose = Owner().PoseVersion();
    m_isShaped = true;
}

glm::vec3 Collider::Way() const { return m_body ? m_body->Way() : glm::vec3(0); }

bool Collider::IsHitByRay(const glm::vec3& from, const glm::vec3& direction, float length) const {
    return InWorld().IsHitByRay(from, glm::normalize(direction) * length);
}

void Collider::Tell(Collider& other, const Member* Listener::*operation) {
    const Argument argument = Argument::Of(other);
    for (std::size_t i = 0; i < m_listeners.size(); ++i) {
        const Member* member = m_listeners[i].*operation;
        Component* target = m_listeners[i].Target.Get();
        if (!member || !target) continue;
        RunGuarded(*target, member->Name, [&] {
            if (!member->Operation->Takes({&argument, 1}))
                throw TypeMismatchError("a listener for contacts takes a Collider&");
            member->Operation->Call(target, member->Pointer, &argument, nullptr);
        });
    }
}

} // namespace platform
