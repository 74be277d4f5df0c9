#include "platform/interface/ScrollView.h"

#include "platform/interface/Canvas.h"
#include "platform/interface/ScreenMemory.h"
#include "platform/maths/Smoothing.h"
#include "platform/objects/Object.h"
#include "platform/objects/Time.h"

namespace platform {

DESCRIBE(ScrollView, Graphic, content, horizontal, vertical, onScroll, Position, SetPosition, Stop,
         OnDragPossible, OnBeginDrag, OnDrag, OnEndDrag, OnWheel)

namespace {

// Coasting keeps this fraction of the speed after one second.
constexpr float coasting = 0.135f;
constexpr float clickableSpeed = 100;  // in units per second; at this speed the player can aim at a button
constexpr float slowest = 4;           // units per second; anything slower stops
constexpr float returnSeconds = 0.12f; // for springing back from past an end
constexpr float wheelSeconds = 0.08f;  // for following the wheel
constexpr float unitsPerNotch = 140;
constexpr float trackingRate = 12;     // how fast the velocity follows the finger, per second
constexpr float tolerance = 0.25f;     // in units
constexpr float roundingError = 0.01f; // in units; correcting it would redraw a resting page in every frame
constexpr float longestStep = 0.05f;   // in seconds; after a hitch, the content must not fly past its end

// A finger that drags the content past its end moves it less and less, and never further than `view`.
constexpr float stiffness = 0.55f;
float Resist(float excess, float view) {
    const float strain = excess * stiffness / view;
    return view * strain / (1 + std::abs(strain));
}
// The inverse. If a change of size has left the content far outside, the limit lets the finger pull it back.
float Unresist(float resisted, float view) {
    const float share = std::clamp(resisted / view, -0.75f, 0.75f);
    return view * share / (1 - std::abs(share)) / stiffness;
}

// From the finger's movement to the scrolled distance: the content follows the finger.
constexpr glm::vec2 towardsEnd{-1, 1};

// The player knows what the scrolling brings along, so its buttons take taps at once. The movement is in
// units.
void RememberScrolling(const ScrollView& view, const glm::vec2& movement) {
    const Canvas* canvas = movement == glm::vec2(0) ? nullptr : Canvas::Of(view.Owner());
    if (canvas)
        ScreenMemory::Get().Scroll(view.Owner(), glm::mat2(canvas->ToPixels(view.Owner())) * movement);
}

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

bool ScrollView::OnDragPossible(const PointerEvent&) {
    if (m_finger) return false;
    // Following the wheel and springing back take only a moment, so a touch then is meant as a click.
    const bool isPastEnd = OnScrollingAxes(Distance() - Clamp(Distance())) != glm::vec2(0);
    const bool isCoasting = !m_wheelGoal && !isPastEnd && glm::length(m_velocity) > clickableSpeed;
    Stop();
    return isCoasting;
}

void ScrollView::OnBeginDrag(const PointerEvent& event) {
    if (m_finger) return;
    Stop();
    m_finger = event.Finger;
}

// Starts from where the content is now, because it may have been moved, resized or replaced since the last
// event.
void ScrollView::OnDrag(const PointerEvent& event) {
    OnBeginDrag(event);
    const auto* view = Get<Rectangle>();
    if (m_finger != event.Finger || !view || view->Size().x <= 0 || view->Size().y <= 0) return;
    const glm::vec2 before = Distance();
    const glm::vec2 bounds = Clamp(before);
    const glm::vec2 movement = ToUnits(event.Movement) * towardsEnd;
    glm::vec2 wanted;
    for (int axis = 0; axis < 2; ++axis)
        wanted[axis] =
            bounds[axis] + Unresist(before[axis] - bounds[axis], view->Size()[axis]) + movement[axis];
    glm::vec2 distance = Clamp(wanted);
    for (int axis = 0; axis < 2; ++axis)
        distance[axis] += Resist(wanted[axis] - distance[axis], view->Size()[axis]);
    m_dragged += OnScrollingAxes(distance - before);
    SetDistance(distance);
    RememberScrolling(*this, OnScrollingAxes(distance - before) * towardsEnd);
}

void ScrollView::OnEndDrag(const PointerEvent& event) {
    if (m_finger == event.Finger) m_finger.reset();
}

void ScrollView::OnWheel(const PointerEvent& event) {
    if (m_finger) return;
    const glm::vec2 turn = event.Movement * unitsPerNotch * glm::vec2(1, -1);
    m_wheelGoal = Clamp(m_wheelGoal.value_or(Distance()) + OnScrollingAxes(turn));
}

glm::vec2 ScrollView::ToUnits(const glm::vec2& pixels) const {
    const Canvas* canvas = Canvas::Of(Owner());
    const glm::mat2 toPixels(canvas ? canvas->ToPixels(Owner()) : glm::mat3x2(0));
    return glm::determinant(toPixels) == 0 ? glm::vec2(0) : glm::inverse(toPixels) * pixels;
}

// --- Motion ---

void ScrollView::OnDisable() {
    Stop();
    m_finger.reset();
}

void ScrollView::OnFrame() {
    const float seconds = Time::UnscaledDelta();
    if (seconds <= 0) return;
    const glm::vec2 dragged = std::exchange(m_dragged, glm::vec2(0));
    if (m_finger)
        m_velocity += (dragged / seconds - m_velocity) * std::min(trackingRate * seconds, 1.0f);
    else
        Coast(std::min(seconds, longestStep));
}

void ScrollView::Coast(float seconds) {
    if (m_wheelGoal) m_wheelGoal = Clamp(*m_wheelGoal); // the content may have shrunk
    const glm::vec2 distance = Distance();
    const glm::vec2 bounds = Clamp(distance);
    glm::vec2 next = distance;
    for (int axis = 0; axis < 2; ++axis) {
        if (!(axis == 0 ? horizontal : vertical)) continue;
        const bool isPastEnd = std::abs(distance[axis] - bounds[axis]) > roundingError;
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
    RememberScrolling(*this, OnScrollingAxes(next - distance) * towardsEnd);
}

void ScrollView::OnLate() {
    const auto* view = Get<Rectangle>();
    if (!view || !content) return;
    const Arrangement arrangement{content, content->Owner().LocalPosition(), content->Size(), view->Size()};
    if (arrangement == m_lastArrangement) return;
    m_lastArrangement = arrangement;
    onScroll.Raise();
}

} // namespace platform
