#pragma once

#include "platform/animation/AnimatedMembers.h"

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace platform {

// The base class of components that play clips on their object's subtree. Under a canvas it uses real time,
// because pages open and close while the game is paused. Elsewhere it uses game time.
class ClipHolder : public Component {
    REFLECTED
public:
    // `name` defaults to the clip's own name. Replaces an existing clip of that name.
    void AddClip(std::shared_ptr<const Clip> clip, std::string name = {});
    void RemoveClip(std::string_view name);
    // Returns null if there is no such clip.
    std::shared_ptr<const Clip> FindClip(std::string_view name) const;
    // In the order in which they were added.
    std::vector<std::string> ClipNames() const;
    // In seconds; 0 when there is no such clip.
    float LengthOf(std::string_view clip) const;

protected:
    // Binds the clips to their targets, which otherwise happens when the first one plays.
    void OnPrepare() override { BindAll(); }
    void OnEnable() override;
    void OnDisable() override;
    void OnParentChanged() override;

    // Called every frame while the component is enabled.
    virtual void Animate(float delta) = 0;

    // Returns the clip bound to this object, or null if there is no such clip.
    std::shared_ptr<BoundClip> Bind(std::string_view name);
    void Begin(std::shared_ptr<BoundClip> clip);

    struct Interval {
        float After;
        float Until;
        bool HasEnded; // a non-looping clip has reached its end
    };
    // Advances the playing clip and returns the time interval that it covered.
    Interval Advance(float delta);
    // Fires all timed calls in the interval, across loops, and stops if one of them changes the playing clip.
    // The caller must keep the clip alive, because a call may remove it.
    void FireCalls(const std::shared_ptr<BoundClip>& clip, Interval interval);

    AnimatedMembers m_members;
    std::shared_ptr<BoundClip> m_playing;

private:
    friend class Animation;

    struct NamedClip {
        std::string Name;
        std::shared_ptr<const Clip> Source;
    };

    void BindAll();
    float Delta() const;
    std::size_t IndexOf(std::string_view name) const;

    std::vector<NamedClip> m_clips;
    std::vector<std::shared_ptr<BoundClip>> m_bound; // filled by BindAll()
    int m_playbackVersion = 0;                       // incremented when the playing clip changes
    bool m_isOnCanvas = false;
};

} // namespace platform
