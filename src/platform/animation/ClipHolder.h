#pragma once

#include "platform/animation/AnimatedMembers.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace platform {

// What plays clips on its object and all below it. Below a canvas it follows real time, since pages come and
// go while the game is paused; in the world it follows the game's.
class ClipHolder : public Component {
    REFLECTED
public:
    // Under the clip's own name unless there is another one. An older clip of that name goes.
    void AddClip(std::shared_ptr<const Clip> clip, std::string name = {});
    void RemoveClip(std::string_view name);
    // None when there is no such clip.
    std::shared_ptr<const Clip> FindClip(std::string_view name) const;
    // In the order in which they were added.
    std::vector<std::string> ClipNames() const;
    // In seconds; 0 when there is no such clip.
    float LengthOf(std::string_view clip) const;

protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnParentChanged() override;

    // In every frame while this is on.
    virtual void Animate(float delta) = 0;

    // The clip as it plays on this object; none when there is no such clip.
    std::shared_ptr<BoundClip> Bind(std::string_view name);
    void Begin(std::shared_ptr<BoundClip> clip);

    struct Interval {
        float After;
        float Until;
        bool HasEnded; // the clip has, and does not loop
    };
    // Moves the time of the playing clip on.
    Interval Advance(float delta);
    // Makes the clip's calls of the stretch, however long it is, until one of them changes what plays. The
    // caller holds the clip, since a call may also remove it.
    void FireCalls(const std::shared_ptr<BoundClip>& clip, Interval interval);

    AnimatedMembers m_members;
    std::shared_ptr<BoundClip> m_playing;

private:
    friend class Animation;

    struct NamedClip {
        std::string Name;
        std::shared_ptr<const Clip> Source;
    };

    float Delta() const;
    std::size_t IndexOf(std::string_view name) const;

    std::vector<NamedClip> m_clips;
    std::vector<std::shared_ptr<BoundClip>> m_bound; // as many as have been needed so far
    int m_playbackVersion = 0;                       // of what plays
    bool m_isOnCanvas = false;
};

} // namespace platform
