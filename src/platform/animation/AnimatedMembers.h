#pragma once

#include "platform/animation/Clip.h"

#include <memory>

namespace platform {

// A clip on one object: where its tracks and calls lead.
struct BoundClip {
    static constexpr std::size_t Unbound = -1; // the object lacks what the track keys

    std::shared_ptr<const Clip> Source;
    std::vector<std::size_t> Members; // of each track, among the AnimatedMembers
    std::vector<int> LastSteps;       // of each track: what changes at once is set once
    std::vector<EventList> Calls;     // of each moment
    float Time = 0;
    float Speed = 1;
    float Weight = 1;
    bool IsNew = true; // has begun, and no frame has shown it yet
};

// The members that the clips of one object key.
class AnimatedMembers {
public:
    BoundClip Bind(Object& animated, std::shared_ptr<const Clip> clip);

    // Blends start where the members stand now.
    void Begin(BoundClip& clip);
    // Below a weight of 1 the members stay on their way from there to what the clip says at its time.
    void Apply(BoundClip& clip, float weight);
    // What the clip does not key goes back to where it stood before any clip moved it.
    void RestoreUnkeyed(const BoundClip& clip, float weight);

private:
    struct Item {
        Ref<Entity> Owner;
        Property Target;
        int Channels;
        Value Initial;       // before any clip moved it; none when it cannot be read
        Value Start;         // when the clip began
        glm::vec3 Angles{0}; // of a rotation, at first
    };

    std::size_t Find(Entity& owner, const Property& target);
    void ApplyChannels(const Clip::Track& track, float time, const Item& item, float weight);
    glm::vec4 CurrentChannels(const Item& item);
    static void Write(const Item& item, const void* value, float weight);

    std::vector<Item> m_items;
    Value m_scratch; // kept for its memory
};

} // namespace platform
