#include "platform/physics/Physics.h"

#include "platform/physics/Body.h"

#include <algorithm>
#include <tuple>

namespace platform {

// Starts with enough room that spawning pooled objects does not allocate.
Physics::Physics() {
    constexpr std::size_t colliders = 512;
    All().Bodies.reserve(colliders);
    All().Colliders.reserve(colliders);
    m_bounds.reserve(colliders);
    m_contacts.reserve(32);
}

void Physics::BeginSteps() {
    for (Body* body : All().Bodies) body->ApplyStepPose();
}

void Physics::EndSteps(float fraction) {
    for (Body* body : All().Bodies) body->ApplyInterpolatedPose(fraction);
}

void Physics::Step(float /*seconds*/) {
    ++m_step;
    const std::vector<Collider*>& colliders = All().Colliders;
    for (Body* body : All().Bodies) body->Simulate();
    m_bounds.clear();
    for (Collider* collider : colliders) {
        collider->Refresh();
        m_bounds.push_back(collider->m_bounds.Swept(-collider->Displacement()));
    }
    for (std::size_t i = 0; i < colliders.size(); ++i) {
        if (!colliders[i]->m_listeners.empty()) FindContacts(*colliders[i], m_bounds[i]);
    }
    // Sort by time of impact, with ties in creation order.
    std::ranges::sort(m_contacts, {}, [](const Contact& contact) {
        return std::tuple(contact.When, contact.IsEnd, contact.Other->CreationIndex(),
                          contact.Listener->CreationIndex());
    });
    for (const Contact& contact : m_contacts) {
        Collider* listener = contact.Listener.Get();
        Collider* other = contact.Other.Get();
        // The listener of an earlier contact may have disabled or destroyed either collider.
        if (!listener || !other || !listener->IsPresent() || !other->IsPresent()) continue;
        listener->Notify(*other, contact.IsEnd ? &Collider::Listener::End : &Collider::Listener::Begin);
    }
    m_contacts.clear();
}

void Physics::FindContacts(Collider& listener, const Aabb& bounds) {
    for (std::size_t i = 0; i < m_bounds.size(); ++i) {
        if (bounds.Overlaps(m_bounds[i])) Test(listener, *All().Colliders[i]);
    }
    std::erase_if(listener.m_activeContacts, [&](const Collider::ActiveContact& active) {
        if (active.LastStep == m_step) return false;
        const Collider* other = active.Other.Get();
        if (other && other->IsPresent() && other->m_activation == active.Activation)
            m_contacts.push_back({&listener, active.Other, 1, true});
        return true;
    });
}

void Physics::Test(Collider& listener, Collider& other) {
    if (&listener.Owner() == &other.Owner() || (listener.m_body && listener.m_body == other.m_body)) return;
    const bool overlaps = listener.m_volume.Overlaps(other.m_volume);
    for (Collider::ActiveContact& active : listener.m_activeContacts) {
        if (!(active.Other == &other) || active.Activation != other.m_activation) continue;
        if (overlaps) active.LastStep = m_step;
        return;
    }
    // Both may have moved, so sweep the listener's movement relative to the other collider.
    const glm::vec3 displacement = listener.Displacement() - other.Displacement();
    Volume start = listener.m_volume;
    start.Center -= displacement;
    const std::optional<float> when = start.TimeOfImpact(displacement, other.m_volume);
    if (!when) return;
    m_contacts.push_back({&listener, &other, *when, false});
    // If the listener passed right through, the contact also ends in this step.
    listener.m_activeContacts.push_back({&other, other.m_activation, overlaps ? m_step : 0});
}

} // namespace platform
