#pragma once

#include "platform/animation/Clip.h"

#include <memory>

namespace platform {

// A clip bound to one object: the resolved targets of its tracks and calls, and its playback state.
struct BoundClip {
    static constexpr std::size_t Unbound = -1; // the track's target does not exist

    std::shared_ptr<const Clip> Source;
    std::vector<std::size_t> Members; // per track: the index in AnimatedMembers
    std::vector<int> LastSteps;       // per track: the last step applied, so that each is written once
    std::vector<EventList> Calls;     // one per entry of Clip::Calls
    float Time = 0;
    float Speed = 1;
    float Weight = 1;
    bool IsNew = true; // started, but not yet applied in a frame
};

// The members that an object's clips animate, with the values needed for blending.
class AnimatedMembers {
public:
    BoundClip Bind(Object& animated, std::shared_ptr<const Clip> clip);

    // Records the members' current values as the starting point for blending.
    void Begin(BoundClip& clip);
    // Writes the clip's values at its current time. A weight below 1 blends from the starting values.
    void Apply(BoundClip& clip, float weight);
    // Blends the members that this clip does not animate back to their initial values.
    void RestoreUnkeyed(const BoundClip& clip, float weight);

private:
    struct Item {
        Ref<Entity> Owner;
        Property Target;
        int Channels;
        Value Initial;       // before any clip changed it; empty if it is not readable
        Value Start;         // when the current clip started
        glm::vec3 Angles{0}; // the initial Euler angles of a rotation
    };

    std::size_t Find(Entity& owner, const Property& target);
    void ApplyChannels(const Clip::Track& track, float time, const Item& item, float weight);
    glm::vec4 CurrentChannels(const Item& item);
    static void Write(const Item& item, const void* value, float weight);

    std::vector<Item> m_items;
    Value m_scratch; // reused to avoid allocations
};

} // namespace platform
