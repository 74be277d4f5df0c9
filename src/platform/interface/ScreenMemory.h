#pragma once

#include "platform/interface/Area.h"
#include "platform/objects/Object.h"

#include <array>
#include <vector>

#include <glm/mat3x2.hpp>

namespace platform {

// Remembers for a moment what the player saw under each point of the screen. A tap on something that has just
// appeared there was meant for what it has replaced, so it must not count. The time is real, because some
// pages stop the game's.
class ScreenMemory {
public:
    // How long a player needs to see what has appeared, and to hold back a tap.
    static constexpr double SecondsToSee = 0.4;

    static ScreenMemory& Get();

    // Call this before the touches of a frame, when the one before it is on the screen.
    void Record();
    void Clear();
    // The player has tapped this element.
    void SetTapped(const Object& element) { m_tapped = &element; }
    // That element stays while the screen changes around it. It then has a new meaning, so the player has to
    // see it again.
    void ForgetTapped();
    // The player has moved the content of this scroll view, in pixels. What was visible there then counts as
    // seen at its new place.
    void Scroll(const Object& view, const glm::vec2& movement);

    // True if the element has been visible at this position, in pixels, for SecondsToSee.
    bool HasBeenSeen(const Object& element, const glm::vec2& position) const;

private:
    // A graphic that takes touches.
    struct Part {
        Ref<Object> Element;
        glm::mat3x2 ToPixels;
        Area Bounds; // in the element's space
        Area Clip;   // in pixels
        bool HidesOthers;
        glm::vec2 Scrolled{0}; // how far the player has moved its content since the picture

        bool Contains(const glm::vec2& position) const;
    };
    struct Picture {
        double Time = 0;
        std::vector<Part> Parts; // from back to front

        bool Shows(const Object& element, const glm::vec2& position) const;
        glm::vec2 ScrolledSince(const Object& view) const;
    };

    std::array<Picture, 9> m_pictures; // the newest first
    Ref<const Object> m_tapped;
};

} // namespace platform
