/*
 * Keeps a component's named clips, binds them to its owner and advances the playing one. The bound
 * clips follow the order of the named clips but may lag behind in number until BindAll runs. A
 * frame calls Advance to move the time and then hands the returned interval to FireCalls; Begin
 * changes the playback version, by which FireCalls notices that a call started or stopped a clip.
 */
#include "platform/animation/ClipHolder.h"

#include "platform/animation/Animation.h"
#include "platform/interface/Canvas.h"
#include "platform/objects/Guarded.h"
#include "platform/objects/Time.h"

#include <algorithm>
#include <cmath>

namespace platform {

DESCRIBE(ClipHolder, Component, m_clips)

// --- The clips ---

void ClipHolder::AddClip(std::shared_ptr<const Clip> clip, std::string name) {
    if (name.empty()) name = clip->Name;
    // A clip with the same name is replaced, and the new one goes to the end, unbound until the
    // next Bind.
    RemoveClip(name);
    m_clips.push_back({std::move(name), std::move(clip)});
}

void ClipHolder::RemoveClip(std::string_view name) {
    const std::size_t index = IndexOf(name);
    if (index == m_clips.size()) return;
    m_clips.erase(m_clips.begin() + index);
    // The clip was not bound yet, so no playback state exists for it.
    if (index >= m_bound.size()) return;
    if (m_playing == m_bound[index]) Begin(nullptr);
    m_bound.erase(m_bound.begin() + index);
}

std::size_t ClipHolder::IndexOf(std::string_view name) const {
    return std::ranges::find(m_clips, name, &NamedClip::Name) - m_clips.begin();
}

std::shared_ptr<const Clip> ClipHolder::FindClip(std::string_view name) const {
    const std::size_t index = IndexOf(name);
    return index < m_clips.size() ? m_clips[index].Source : nullptr;
}

std::vector<std::string> ClipHolder::ClipNames() const {
    std::vector<std::string> names;
    for (const NamedClip& clip : m_clips) names.push_back(clip.Name);
    return names;
}

float ClipHolder::LengthOf(std::string_view clip) const {
    const std::shared_ptr<const Clip> found = FindClip(clip);
    return found ? found->Length : 0;
}

// Binds all clips before the first one plays, to record the members' initial values before
// any clip changes them.
void ClipHolder::BindAll() {
    while (m_bound.size() < m_clips.size()) {
        m_bound.push_back(
            std::make_shared<BoundClip>(m_members.Bind(Owner(), m_clips[m_bound.size()].Source)));
    }
}

std::shared_ptr<BoundClip> ClipHolder::Bind(std::string_view name) {
    BindAll();
    const std::size_t index = IndexOf(name);
    // An unknown name gives the number of clips, which equals the number bound, and so null.
    return index < m_bound.size() ? m_bound[index] : nullptr;
}

// --- Time ---

void ClipHolder::OnEnable() {
    OnParentChanged();
    Animation::Holders().Add(*this, 0);
}

void ClipHolder::OnDisable() { Animation::Holders().Remove(*this, 0); }

void ClipHolder::OnParentChanged() {
    m_isOnCanvas = Owner().GetInAncestors<Canvas>(Object::Include::Inactive) != nullptr;
}

float ClipHolder::Delta() const {
    // Loading a page causes a long frame, which must not skip the start of the page's animation.
    constexpr float maxDelta = 0.1f;
    return m_isOnCanvas ? std::min(Time::UnscaledDelta(), maxDelta) : Time::Delta();
}

void ClipHolder::Begin(std::shared_ptr<BoundClip> clip) {
    ++m_playbackVersion;
    m_playing = std::move(clip);
    if (m_playing) m_members.Begin(*m_playing);
}

ClipHolder::Interval ClipHolder::Advance(float delta) {
    BoundClip& clip = *m_playing;
    const float length = clip.Source->Length;
    // The first frame shows the clip at its start time and fires any call at exactly that time.
    const bool isNew = std::exchange(clip.IsNew, false);
    // FireCalls excludes the interval's start, so the start moves just below the clip's time to
    // include a call at that time.
    const float after = isNew ? std::nextafter(clip.Time, -1.0f) : clip.Time;
    const float until = isNew ? clip.Time : clip.Time + delta * clip.Speed;
    if (!clip.Source->Loops && until >= length) {
        clip.Time = length;
        return {after, length, true};
    }
    // The clip's time wraps but the interval does not: length 0.6, time 0.5 and a step of 0.2 give
    // time 0.1 and an interval up to 0.7.
    clip.Time = clip.Source->Loops && length > 0 ? std::fmod(until, length) : until;
    return {after, until, false};
}

void ClipHolder::FireCalls(const std::shared_ptr<BoundClip>& clip, Interval interval) {
    const Clip& source = *clip->Source;
    const int version = m_playbackVersion;
    while (!source.Calls.empty()) {
        for (std::size_t i = 0; i < source.Calls.size(); ++i) {
            if (source.Calls[i].Time <= interval.After || source.Calls[i].Time > interval.Until) continue;
            RunGuarded(*this, "timed call", [&] { clip->Calls[i].Raise(); });
            // A call may play another clip or disable or destroy the holder; the remaining calls
            // are then dropped.
            if (m_playbackVersion != version || !IsActiveAndEnabled() || IsMarkedForDestruction()) return;
        }
        if (!source.Loops || source.Length <= 0 || interval.Until < source.Length) return;
        // With length 0.6, an end of 0.7 becomes 0.1, and the next pass covers 0 to 0.1, including
        // a call at 0.
        interval.Until -= source.Length; // next loop
        interval.After = std::nextafter(0.0f, -1.0f);
    }
}

} // namespace platform
