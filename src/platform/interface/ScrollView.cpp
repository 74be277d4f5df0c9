#include "platform/interface/ScrollView.h"

#include "platform/interface/Canvas.h"
#include "platform/maths/Smoothing.h"
#include "platform/objects/Object.h"
#include "platform/objects/Time.h"

namespace platform {

DESCRIBE(ScrollView, Graphic, content, horizontal, vertical, onScroll, Position, SetPosition, Stop,
         OnDragPossible, OnBeginDrag, OnDrag, OnEndDrag, OnWheel)

namespace {

// Coasting keeps this fraction of the speed after one second.
constexpr float coasting = 0.135f;
constexpr float slowest = 4;           // units per second; anything slower stops
constexpr float returnSeconds = 0.12f; // for springing back from past an end
constexpr float wheelSeconds = 0.08f;  // for following the wheel
constexpr float unitsPerNotch = 140;
constexpr float trackingRate = 12; // how fast the velocity follows the finger, per second
constexpr float tolerance = 0.25f; // in units

// A finger that drags the content past its end moves it less and less, and never further than `view`.
float Resist(float excess, float view) {
    constexpr float stiffness = 0.55f;
    return view <= 0 ? 0 : view * (1 - 1 / (excess * stiffness / view + 1));
}

// From the finger's movement to the scrolled distance: the content follows the finger.
constexpr glm::vec2 towardsEnd{-1, 1};

} // namespace

void ScrollView::OnCreate() {
    Graphic::OnCreate();
    if (!content && !Owner().Children().empty()) content = Owner().Children().front()->Get<Rectangle>();
}

const InterfaceQuads& ScrollView::Quads(const glm::vec2&, float, bool&) {
    static const InterfaceQuads none;
    return none;
}

// --- The position ---

glm::vec2 ScrollView::Range() const {
    const auto* view = Get<Rectangle>();
    if (!view || !content) return {0, 0};
    return glm::max(content->Size() - view->Size(), glm::vec2(0));
}

glm::vec2 ScrollView::Distance() const {
    const auto* view = Get<Rectangle>();
    if (!view || !content) return {0, 0};
    const glm::vec2 position = content->Owner().LocalPosition();
    return {view->LocalArea().Min.x - position.x - content->LocalArea().Min.x,
            position.y + content->LocalArea().Max.y - view->LocalArea().Max.y};
}

void ScrollView::SetDistance(const glm::vec2& distance) {
    if (!content) return;
    const glm::vec2 movement = OnScrollingAxes(distance - Distance()) * towardsEnd;
    if (movement != glm::vec2(0))
        content->Owner().SetLocalPosition(content->Owner().LocalPosition() + glm::vec3(movement, 0));
}

glm::vec2 ScrollView::OnScrollingAxes(const glm::vec2& vector) const {
    return {horizontal ? vector.x : 0, vertical ? vector.y : 0};
}

glm::vec2 ScrollView::Position() const {
    const glm::vec2 range = Range();
    const glm::vec2 distance = Distance();
    return {range.x > 0 ? distance.x / range.x : 0, range.y > 0 ? 1 - distance.y / range.y : 1};
}

void ScrollView::SetPosition(const glm::vec2& position) {
    m_wheelGoal.reset();
    SetDistance(glm::vec2(position.x, 1 - position.y) * Range());
}

void ScrollView::Stop() {
    m_velocity = {0, 0};
    m_wheelGoal.reset();
}

// --- Input ---

void ScrollView::OnBeginDrag(const PointerEvent&) {
    Stop();
    m_isDragging = true;
    m_dragged = m_lastDistance = Distance();
}

void ScrollView::OnDrag(const PointerEvent& event) {
    const auto* view = Get<Rectangle>();
    if (!m_isDragging || !view) return;
    m_dragged += OnScrollingAxes(event.Movement / Canvas::PixelsPerUnit()) * towardsEnd;
    glm::vec2 distance = Clamp(m_dragged);
    for (int axis = 0; axis < 2; ++axis) {
        const float excess = m_dragged[axis] - distance[axis];
        distance[axis] += std::copysign(Resist(std::abs(excess), view->Size()[axis]), excess);
    }
    SetDistance(distance);
}

void ScrollView::OnEndDrag(const PointerEvent&) { m_isDragging = false; }

void ScrollView::OnWheel(const PointerEvent& event) {
    if (m_isDragging) return;
    const glm::vec2 turn = event.Movement * unitsPerNotch * glm::vec2(1, -1);
    m_wheelGoal = Clamp(m_wheelGoal.value_or(Distance()) + OnScrollingAxes(turn));
}

// --- Motion ---

void ScrollView::OnDisable() {
    Stop();
    m_isDragging = false;
}

void ScrollView::OnFrame() {
    const float seconds = Time::UnscaledDelta();
    if (seconds <= 0) return;
    if (m_isDragging) {
        const glm::vec2 current = (Distance() - m_lastDistance) / seconds;
        m_velocity += (current - m_velocity) * std::min(trackingRate * seconds, 1.0f);
    } else {
        Coast(seconds);
    }
    m_lastDistance = Distance();
}

void ScrollView::Coast(float seconds) {
    const glm::vec2 distance = Distance();
    const glm::vec2 bounds = Clamp(distance);
    glm::vec2 next = distance;
    for (int axis = 0; axis < 2; ++axis) {
        const bool isPastEnd = distance[axis] != bounds[axis];
        if (!isPastEnd && !m_wheelGoal) {
            m_velocity[axis] *= std::pow(coasting, seconds);
            if (std::abs(m_velocity[axis]) < slowest) m_velocity[axis] = 0;
            next[axis] += m_velocity[axis] * seconds;
            continue;
        }
        const float goal = m_wheelGoal ? (*m_wheelGoal)[axis] : bounds[axis];
        next[axis] = SmoothDamp(distance[axis], goal, m_velocity[axis],
                                m_wheelGoal ? wheelSeconds : returnSeconds, seconds);
        if (std::abs(next[axis] - goal) > tolerance) continue;
        next[axis] = goal;
        m_velocity[axis] = 0;
    }
    if (m_wheelGoal && OnScrollingAxes(next - *m_wheelGoal) == glm::vec2(0)) m_wheelGoal.reset();
    SetDistance(next);
}

void ScrollView::OnLate() {
    const auto* view = Get<Rectangle>();
    if (!view || !content) return;
    const glm::vec2 position = content->Owner().LocalPosition();
    const Area area{position, content->Size()};
    if (area == m_lastContent && view->Size() == m_lastSize) return;
    m_lastContent = area;
    m_lastSize = view->Size();
    onScroll.Raise();
}

} // namespace platform
