/*
 * Finds the objects and components that a clip names, counts a type's float channels and works out
 * when a clip's last key or call occurs.
 */
#include "platform/animation/Clip.h"

#include "platform/drawing/Color.h"

#include <algorithm>

namespace platform {

Entity* Clip::Locator::FindOn(platform::Object& animated) const {
    platform::Object* object = Object.empty() ? &animated : animated.FindDescendant(Object);
    return object && Component ? static_cast<Entity*>(object->Get(*Component)) : object;
}

int Clip::ChannelCount(const ValueType& type) {
    // Tested before the general float case, because a rotation is keyed by three Euler angles, not
    // its four components.
    if (type.Tag == &typeTag<glm::quat>) return 3;
    if (type.Tag == &typeTag<Color>) return 4;
    if (type.ValueKind == ValueType::Kind::Float) return 1;
    return type.ValueKind == ValueType::Kind::Floats ? static_cast<int>(type.Size / sizeof(float)) : 0;
}

float Clip::Track::LastTime() const {
    float last = Steps.empty() ? 0 : Steps.back().Time;
    for (const Curve& channel : Channels) last = std::max(last, channel.EndTime());
    return last;
}

float Clip::LastTime() const {
    // Calls are sorted by time, so the last is the latest.
    float last = Calls.empty() ? 0 : Calls.back().Time;
    for (const Track& track : Tracks) last = std::max(last, track.LastTime());
    return last;
}

} // namespace platform
