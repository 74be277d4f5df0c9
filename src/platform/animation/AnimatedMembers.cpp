/*
 * Connects clip tracks to members of an object's subtree and writes the animated values into them.
 * Bind turns tracks into indexes of shared items, Begin captures the values to blend from, and
 * Apply and RestoreUnkeyed then write keyed and unkeyed members through Write. Begin has to run
 * before the first Apply of a bound clip, because it resets the step history.
 */
#include "platform/animation/AnimatedMembers.h"

#include "platform/maths/Rotations.h"

#include <algorithm>
#include <cmath>
#include <cstring>

namespace platform {
namespace {

bool IsRotation(const Property& property) { return property.WriteType()->Tag == &typeTag<glm::quat>; }

} // namespace

BoundClip AnimatedMembers::Bind(Object& animated, std::shared_ptr<const Clip> clip) {
    BoundClip bound;
    for (const Clip::Track& track : clip->Tracks) {
        Entity* owner = track.On.FindOn(animated);
        bound.Members.push_back(owner ? Find(*owner, track.Target) : BoundClip::Unbound);
    }
    for (const Clip::TimedCalls& timed : clip->Calls) {
        EventList& calls = bound.Calls.emplace_back();
        // The pair is copied, so that setting the target and moving the call out leave the shared
        // clip unchanged.
        for (auto [locator, call] : timed.Calls) {
            call.Target = locator.FindOn(animated);
            calls.AddAuthoredCall(std::move(call));
        }
    }
    // The new entries are 0, which would make step 0 look already applied; Begin sets them to -1.
    bound.LastSteps.resize(clip->Tracks.size());
    bound.Source = std::move(clip);
    return bound;
}

// Clips that animate the same member share one item, so its initial value comes from the first
// binding. Items are not removed, and the indexes held by bound clips stay valid.
std::size_t AnimatedMembers::Find(Entity& owner, const Property& target) {
    const auto found = std::ranges::find_if(
        m_items, [&](const Item& item) { return item.Owner == &owner && item.Target == target; });
    if (found != m_items.end()) return found - m_items.begin();
    Item& item = m_items.emplace_back(Item{&owner, target, Clip::ChannelCount(*target.WriteType()), {}, {}});
    // A member whose read and write types differ keeps empty values: Write then sets it without
    // blending, and RestoreUnkeyed skips it.
    if (target.ReadType() == target.WriteType()) target.Read(&owner, item.Initial);
    if (const auto* rotation = item.Initial.As<glm::quat>()) item.Angles = ToEuler(*rotation);
    return m_items.size() - 1;
}

void AnimatedMembers::Begin(BoundClip& clip) {
    clip.IsNew = true;
    std::ranges::fill(clip.LastSteps, -1);
    // Covers items of other clips too, because RestoreUnkeyed blends those from the same moment.
    for (Item& item : m_items) {
        Entity* owner = item.Owner.Get();
        if (owner && !item.Initial.IsEmpty()) item.Target.Read(owner, item.Start);
    }
}

void AnimatedMembers::Apply(BoundClip& clip, float weight) {
    for (std::size_t i = 0; i < clip.Members.size(); ++i) {
        if (clip.Members[i] == BoundClip::Unbound) continue;
        Item& item = m_items[clip.Members[i]];
        const Clip::Track& track = clip.Source->Tracks[i];
        const float time = track.Period > 0 ? std::fmod(clip.Time, track.Period) : clip.Time;
        if (item.Channels > 0) {
            ApplyChannels(track, time, item, weight);
            continue;
        }
        // The steps must be sorted by time. With steps at 0 and 0.3, time 0.3 finds the end, so
        // step becomes 1; a time before the first step gives -1 and writes nothing.
        const auto next = std::ranges::upper_bound(track.Steps, time, {}, &Clip::Step::Time);
        const int step = static_cast<int>(next - track.Steps.begin()) - 1;
        if (step >= 0 && std::exchange(clip.LastSteps[i], step) != step)
            Write(item, track.Steps[step].To.Address(), 1);
    }
}

void AnimatedMembers::ApplyChannels(const Clip::Track& track, float time, const Item& item, float weight) {
    const std::span<const Curve> channels(track.Channels.data(), item.Channels);
    glm::vec4 numbers = std::ranges::any_of(channels, &Curve::IsEmpty) ? CurrentChannels(item) : glm::vec4(0);
    for (int i = 0; i < item.Channels; ++i) {
        if (!channels[i].IsEmpty()) numbers[i] = channels[i].At(time);
    }
    if (!IsRotation(item.Target)) return Write(item, &numbers, weight);
    const glm::quat rotation = FromEuler(glm::vec3(numbers));
    Write(item, &rotation, weight);
}

// Converting a rotation back to Euler angles may give different angles than were set, so unkeyed channels of
// a rotation use the initial angles.
glm::vec4 AnimatedMembers::CurrentChannels(const Item& item) {
    if (IsRotation(item.Target)) return glm::vec4(item.Angles, 0);
    glm::vec4 channels(0);
    Entity* owner = item.Owner.Get();
    if (!owner || item.Initial.IsEmpty()) return channels;
    item.Target.Read(owner, m_scratch);
    std::memcpy(&channels, m_scratch.Address(), item.Channels * sizeof(float));
    return channels;
}

void AnimatedMembers::RestoreUnkeyed(const BoundClip& clip, float weight) {
    for (std::size_t i = 0; i < m_items.size(); ++i) {
        const Item& item = m_items[i];
        if (!item.Initial.IsEmpty() && std::ranges::find(clip.Members, i) == clip.Members.end())
            Write(item, item.Initial.Address(), weight);
    }
}

void AnimatedMembers::Write(const Item& item, const void* value, float weight) {
    Entity* owner = item.Owner.Get();
    if (!owner) return;
    // Values that change in steps have to leave here, because the code below reads floats; without
    // a start value there is nothing to blend from.
    if (weight >= 1 || item.Channels == 0 || item.Start.IsEmpty()) return item.Target.Write(owner, value);
    if (const auto* start = item.Start.As<glm::quat>()) {
        const glm::quat between = Nlerp(*start, *static_cast<const glm::quat*>(value), weight);
        return item.Target.Write(owner, &between);
    }
    const auto* from = static_cast<const float*>(item.Start.Address());
    const auto* to = static_cast<const float*>(value);
    glm::vec4 between(0);
    // From 2 to 6 at weight 0.25 gives 3.
    for (int i = 0; i < item.Channels; ++i) between[i] = from[i] + (to[i] - from[i]) * weight;
    item.Target.Write(owner, &between);
}

} // namespace platform
