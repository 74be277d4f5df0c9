#pragma once

#include "platform/objects/Engine.h"
#include "platform/physics/Collider.h"

#include <vector>

namespace platform {

// The engine module that moves the bodies in every physics step and reports contacts.
class Physics : public EngineModule {
public:
    Physics();

    void BeginSteps() override;
    void Step(float seconds) override;
    void EndSteps(float fraction) override;

private:
    friend class Body;
    friend class Collider;

    struct Contact {
        Ref<Collider> Listener;
        Ref<Collider> Other;
        float When; // the time of impact, as a fraction of the step
        bool IsEnd;
    };

    void FindContacts(Collider& listener, const Aabb& bounds);
    void Test(Collider& listener, Collider& other);

    // The enabled bodies and colliders.
    struct Registry {
        std::vector<Body*> Bodies;
        std::vector<Collider*> Colliders;
    };
    static Registry& All() { return Engine::State<Registry>(); }

    std::uint64_t m_step = 0;
    std::vector<Aabb> m_bounds; // swept bounds per collider, contiguous for a fast scan
    std::vector<Contact> m_contacts;
};

} // namespace platform
