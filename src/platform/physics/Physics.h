#pragma once

#include "platform/objects/Engine.h"
#include "platform/physics/Collider.h"

#include <vector>

namespace platform {

// Moves the bodies in every physics step and tells who touches whom.
class Physics : public EngineModule {
public:
    void BeginSteps() override;
    void Step(float seconds) override;
    void EndSteps(float fraction) override;

private:
    friend class Body;
    friend class Collider;

    struct Contact {
        Ref<Collider> Listener;
        Ref<Collider> Other;
        float When; // the part of the step after which it came
        bool IsEnd;
    };

    void FindContacts(Collider& listener, const Aabb& bounds);
    void Test(Collider& listener, Collider& other);

    // What is on.
    struct Registry {
        std::vector<Body*> Bodies;
        std::vector<Collider*> Colliders;
    };
    static Registry& All() { return Engine::State<Registry>(); }

    std::uint64_t m_step = 0;
    std::vector<Aabb> m_bounds; // of each collider, with its way: side by side, since all are looked through
    std::vector<Contact> m_contacts;
};

} // namespace platform
