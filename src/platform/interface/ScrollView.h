#pragma once

#include "platform/interface/Graphic.h"
#include "platform/interface/PointerEvent.h"
#include "platform/objects/EventList.h"

namespace platform {

// Scrolls its content inside its rectangle, by touch or with the mouse wheel. It also takes the touches in
// the gaps between its children. In a layout file, <scroll> also clips the content:
//
//     <scroll rect="fill" vertical="true">
//       <column rect="top 0 0 * 0">...</column>
//     </scroll>
class ScrollView : public Graphic {
    REFLECTED
public:
    // Other components' OnLate() sees the content where it will be drawn, after onScroll was raised.
    static constexpr int LateOrder = -100;

    Ref<Rectangle> content; // by default the first child; it can be replaced at any time
    bool horizontal = false;
    bool vertical = true;
    // Raised in every frame in which the content or the view has moved or changed its size.
    EventList onScroll = EventList::Of<>();

    // The scrolled fraction of each axis: 0 is the left or the bottom end, 1 the right end or the top. If the
    // content fits into the view, it is 0 and 1, and cannot be changed.
    glm::vec2 Position() const;
    void SetPosition(const glm::vec2& position);
    // How much larger the content is than the view.
    glm::vec2 Range() const;
    bool IsDragging() const { return m_finger.has_value(); }
    // Ends coasting.
    void Stop();

    // A touch that stops the content does not click what it hits.
    bool OnDragPossible(const PointerEvent& event);
    // The first finger moves the content. When it is lifted, another one that is dragging takes over.
    void OnBeginDrag(const PointerEvent& event);
    void OnDrag(const PointerEvent& event);
    void OnEndDrag(const PointerEvent& event);
    void OnWheel(const PointerEvent& event);

    const InterfaceQuads& Quads(const glm::vec2&, float, bool&) override;

protected:
    void OnCreate() override;
    void OnDisable() override;
    void OnSuspend(bool) override { Stop(); }
    void OnFrame() override;
    void OnLate() override;

private:
    // Where the content was drawn.
    struct Arrangement {
        Ref<Rectangle> Content;
        glm::vec2 Position{0};
        glm::vec2 ContentSize{0};
        glm::vec2 ViewSize{0};
        bool operator==(const Arrangement&) const = default;
    };

    // Distances are in units, from the left end and from the top.
    glm::vec2 Distance() const;
    void SetDistance(const glm::vec2& distance);
    glm::vec2 Clamp(const glm::vec2& distance) const { return glm::clamp(distance, glm::vec2(0), Range()); }
    glm::vec2 OnScrollingAxes(const glm::vec2& vector) const;
    glm::vec2 ToUnits(const glm::vec2& pixels) const; // 0 if the view is scaled to nothing
    void Coast(float seconds);

    std::optional<int> m_finger;          // the one that drags the content
    glm::vec2 m_dragged{0};               // the distance that it moved the content since the last frame
    glm::vec2 m_velocity{0};              // in units per second
    std::optional<glm::vec2> m_wheelGoal; // the distance that the wheel scrolls to
    Arrangement m_lastArrangement;        // what onScroll last reported
};

} // namespace platform
