#include "runner/input/SimpleGestureMonitor.h"

#include "platform/input/Input.h"
#include "platform/objects/Random.h"
#include "platform/window/Screen.h"
#include "runner/character/Team.h"
#include "shell/time/TimeDelta.h"
#include "track/builder/TracksManager.h"

#include <limits>

namespace Zephrun {
namespace {

using GestureDirection = SimpleGestureMonitor::GestureDirection;

constexpr float SwipeLengthInInches = 0.11811024f; // 3 mm
constexpr float SwipeLengthInScreenWidths = 0.1f;  // if the screen's density is unknown
constexpr float TapLengthInSwipeLengths = 0.9f;
constexpr float JumpWantedTime = 0.15f;     // seconds
constexpr float AutoLaneChangeInterval = 3; // seconds

// Returns the direction of the longest component, and its length. A perfect diagonal counts as horizontal.
std::pair<GestureDirection, float> DominantDirection(const glm::vec2& offset) {
    const glm::vec2 length = glm::abs(offset);
    if (length.y > length.x) return {offset.y > 0 ? GestureDirection::Up : GestureDirection::Down, length.y};
    if (length.x > 0) return {offset.x > 0 ? GestureDirection::Right : GestureDirection::Left, length.x};
    return {GestureDirection::None, 0};
}

bool IsHorizontal(GestureDirection direction) {
    return direction == GestureDirection::Left || direction == GestureDirection::Right;
}

} // namespace

SimpleGestureMonitor& SimpleGestureMonitor::Instance() { return Engine::State<SimpleGestureMonitor>(); }

SimpleGestureMonitor::SimpleGestureMonitor(float swipeDistanceScaleHorizontal,
                                           float swipeDistanceScaleVertical) {
    m_tapData.reserve(c_maxTapTouchesToProcess);
    SetSwipeDistanceScales(swipeDistanceScaleHorizontal, swipeDistanceScaleVertical);
    RequestGyroDisabled();
}

void SimpleGestureMonitor::SetSwipeDistanceScales(float swipeDistanceScaleHorizontal,
                                                  float swipeDistanceScaleVertical) {
    float length = Screen::DotsPerInch() * SwipeLengthInInches;
    if (length < 1) length = static_cast<float>(Screen::Size().x) * SwipeLengthInScreenWidths;
    m_tapDeactivationLengthInPixels = length * TapLengthInSwipeLengths;
    m_gestureActivationLengthInPixelsHorizontal = length * swipeDistanceScaleHorizontal;
    m_gestureActivationLengthInPixelsVertical = length * swipeDistanceScaleVertical;
}

void SimpleGestureMonitor::Update() {
    const std::span<const Touch> touches = Input::Touches();
    ResetGestureFlags();
    m_currentState = m_nextState;
    ReadRawInput(touches);
    if (m_currentState == State::Idle)
        m_nextState = HandleIdleState();
    else if (m_currentState == State::TrackingActiveTouch)
        m_nextState = handleActiveTouchState();
    else if (m_currentState == State::WaitingForNoTouch)
        m_nextState = HandleWaitingState(touches.size());
    HandleTapDetection(touches);
    HandleKey();
    m_jumpTimer -= TimeDelta::Independent();
    if (m_swipeDown) m_jumpTimer = 0;
    if (m_swipeUp) m_jumpTimer = JumpWantedTime;
    SuppressConsumedTaps();
    HandleTilt();
    m_prevNumTouches = touches.size();
}

// --- Readings and control ---

float SimpleGestureMonitor::NumRawTouches() { return static_cast<float>(Input::Touches().size()); }

bool SimpleGestureMonitor::GestureDetected() const {
    return m_swipeLeft || m_swipeRight || m_swipeUp || m_swipeDown || m_tap || m_hold;
}

void SimpleGestureMonitor::Reset() {
    ResetGestureFlags();
    m_currentState = m_nextState = State::Idle;
    m_fingureIdForCurrentTouch = -1;
    ForgetLastSwipe();
    m_prevNumTouches = 0;
    m_jumpTimer = 0;
    EndGesture();
}

void SimpleGestureMonitor::ResetGestureFlags() {
    ConsumeTap();
    m_doubleTap = m_swipeLeft = m_swipeRight = m_swipeUp = m_swipeDown = false;
}

void SimpleGestureMonitor::ResetGesture() {
    m_gestureStartPosition = m_touchPosition;
    m_gestureStartPositionDelta = m_touchDelta;
    m_gestureTime = 0;
}

void SimpleGestureMonitor::BeginGesture() {
    ResetGesture();
    m_currentGestureIdentifier = m_nextGestureIdentifier++;
}

void SimpleGestureMonitor::ForgetLastSwipe() {
    m_lastGestureDirection = GestureDirection::None;
    m_numContinuousGestures = 0;
}

void SimpleGestureMonitor::RequestGyroEnabled() { Input::SetGyroscopeEnabled(true); }

void SimpleGestureMonitor::RequestGyroDisabled() { Input::SetGyroscopeEnabled(false); }

void SimpleGestureMonitor::HandleTilt() { m_tilt = Input::Acceleration(); }

// An arrow key is a complete swipe, and the space bar a tap in the middle of the screen. Keys bypass the
// touch states, so they act in their first frame and do not disturb a drag.
void SimpleGestureMonitor::HandleKey() {
    const std::optional<Key> key = Input::CurrentKey();
    m_swipeLeft |= key == Key::Left;
    m_swipeRight |= key == Key::Right;
    m_swipeUp |= key == Key::Up;
    m_swipeDown |= key == Key::Down;
    if (key == Key::Space) ReportTap(glm::vec2(Screen::Size()) / 2.0f);
}

// --- Swipes ---

void SimpleGestureMonitor::ReadRawInput(std::span<const Touch> touches) {
    const auto landed = std::ranges::find(touches, Touch::Phase::Began, &Touch::State);
    if (landed != touches.end()) m_newFinger = landed->FingerId;
    // The count stays the same if one finger lands just as another one leaves.
    const bool haveFingersChanged = touches.size() != m_prevNumTouches || landed != touches.end();
    if (touches.empty()) {
        m_touched = false;
        m_touchPosition = glm::vec2(0);
        m_lastGestureDirection = GestureDirection::None;
    } else {
        if (haveFingersChanged) m_gestureTime = 0;
        const Touch& touch = ChooseTouch(touches);
        m_touchPosition = touch.Position;
        m_touchDelta = touch.Movement;
        m_offsetFromLastGesture += touch.Movement;
        if (m_touched && touch.FingerId != m_fingureIdForCurrentTouch) ResetGesture();
        m_fingureIdForCurrentTouch = touch.FingerId;
        m_touched = true;
    }
    if (haveFingersChanged) m_numContinuousGestures = 0;
}

const Touch& SimpleGestureMonitor::ChooseTouch(std::span<const Touch> touches) const {
    if (!m_touched) return touches.front();
    if (DontSwapTouches) {
        const auto followed = std::ranges::find(touches, m_fingureIdForCurrentTouch, &Touch::FingerId);
        if (followed != touches.end()) return *followed;
    }
    return *std::ranges::max_element(
        touches, {}, [](const Touch& touch) { return glm::dot(touch.Movement, touch.Movement); });
}

SimpleGestureMonitor::State SimpleGestureMonitor::HandleIdleState() {
    ChangeLanesAutomatically();
    if (!m_touched) return State::Idle;
    BeginGesture();
    UpdateGestures(m_touchDelta);
    return GestureDetected() ? State::WaitingForNoTouch : State::TrackingActiveTouch;
}

SimpleGestureMonitor::State SimpleGestureMonitor::handleActiveTouchState() {
    if (!m_touched) return State::Idle;
    UpdateGestures(m_gestureStartPositionDelta + m_touchPosition - m_gestureStartPosition);
    return GestureDetected() || GestureTimedOut() ? State::WaitingForNoTouch : State::TrackingActiveTouch;
}

SimpleGestureMonitor::State SimpleGestureMonitor::HandleWaitingState(std::size_t numTouches) {
    if (numTouches >= m_prevNumTouches && m_numContinuousGestures >= MaxNumContinuousGestures)
        return State::WaitingForNoTouch;
    EndGesture();
    return State::Idle;
}

void SimpleGestureMonitor::UpdateGestures(const glm::vec2& offset) {
    const auto [direction, distance] = DominantDirection(offset);
    const float length = std::min(distance, LengthBeyondLastSwipe(direction));
    if (length <= 0) {
        // The next swipe starts where the finger turns aside, or once it is back where the last one began.
        m_gestureStartPosition += offset;
    } else {
        const bool isLongHorizontally = length > m_gestureActivationLengthInPixelsHorizontal;
        const bool isLongVertically = length > m_gestureActivationLengthInPixelsVertical;
        m_swipeLeft |= direction == GestureDirection::Left && isLongHorizontally;
        m_swipeRight |= direction == GestureDirection::Right && isLongHorizontally;
        m_swipeUp |= direction == GestureDirection::Up && isLongVertically;
        m_swipeDown |= direction == GestureDirection::Down && isLongVertically;
    }
    m_gestureTime += TimeDelta::Independent();
    if (!GestureDetected()) return;
    m_lastGestureDirection = direction;
    m_newFinger = -1;
    m_lastGestureLength = glm::vec3(offset, 0);
    m_offsetFromLastGesture = offset;
    ++m_numContinuousGestures;
}

// A hand is often on its way back before the finger lifts, which must not undo the swipe. So of a movement
// along the same line, only the part beyond where the last swipe began counts. It is negative before that.
float SimpleGestureMonitor::LengthBeyondLastSwipe(GestureDirection direction) const {
    // A swipe can be made with several fingers, which may all go on with it.
    const bool isNewFinger = m_fingureIdForCurrentTouch == m_newFinger;
    if (m_lastGestureDirection == GestureDirection::None || isNewFinger ||
        IsHorizontal(direction) != IsHorizontal(m_lastGestureDirection))
        return std::numeric_limits<float>::infinity();
    const int axis = IsHorizontal(direction) ? 0 : 1;
    const float way = m_offsetFromLastGesture[axis];
    return TouchVector()[axis] > 0 ? -way : way;
}

// Steers unattended test runs.
void SimpleGestureMonitor::ChangeLanesAutomatically() {
    const TracksManager* builder = TracksManager::Instance();
    if (!builder || !builder->m_debugAutoRunResetDiffAndAutoSelectChar || !builder->IsRunning()) return;
    m_debugAutoChangeLaneTimer += Time::Delta();
    if (m_debugAutoChangeLaneTimer <= AutoLaneChangeInterval) return;
    m_debugAutoChangeLaneTimer = 0;
    const Character* character = Team::RunningCharacter();
    const bool isInMiddle = character && character->CurrentLane() == TrackPiece::Lane::Middle;
    const int choice = Random::Range(0, isInMiddle ? 2 : 3); // 2 stays in the lane
    m_swipeLeft = choice == 0;
    m_swipeRight = choice == 1;
}

} // namespace Zephrun
