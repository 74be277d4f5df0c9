#pragma once

#include "core/Platform.h"
#include "platform/window/Touches.h"

#include <glm/vec3.hpp>

namespace Zephrun {

// Turns touches, keys and the accelerometer into swipes, taps, holds and tilt. InputController updates it
// once per frame, and each reading stays valid until the next update. Lengths are in pixels; y points up.
class SimpleGestureMonitor {
public:
    enum class State { Null = 0, Idle = 1, TrackingActiveTouch = 2, WaitingForNoTouch = 3 };
    enum class GestureDirection { None = 0, Up = 1, Down = 2, Left = 3, Right = 4 };

    // The number of swipes that one touch can make without lifting.
    static constexpr int MaxNumContinuousGestures = 2;

    static SimpleGestureMonitor& Instance();

    explicit SimpleGestureMonitor(float swipeDistanceScaleHorizontal = 1,
                                  float swipeDistanceScaleVertical = 1);

    void Update();

    // --- Readings ---

    bool SwipeUpDetected() const { return m_swipeUp; }
    bool SwipeDownDetected() const { return m_swipeDown; }
    bool SwipeLeftDetected() const { return m_swipeLeft; }
    bool SwipeRightDetected() const { return m_swipeRight; }
    // True from a swipe up until a jump uses it, the player swipes down or a moment has passed. So a swipe
    // just before a landing, or in the frame of a dash pad, still counts.
    bool IsJumpWanted() const { return m_jumpTimer > 0; }

    // Tap and hold positions are where the finger went down. They keep their values between frames.
    bool TapDetected() const { return m_tap; }
    bool DoubleTapDetected() const { return m_doubleTap; }
    float TapX() const { return m_tapX; }
    float TapY() const { return m_tapY; }
    float TapDuration() const { return m_tapDuration; }
    bool HoldDetected() const { return m_hold; }
    float HoldX() const { return m_holdX; }
    float HoldY() const { return m_holdY; }
    float HoldDuration() const { return m_holdDuration; }

    // 0 while there is no gesture.
    int32_t CurrentGestureIdentifier() const { return m_currentGestureIdentifier; }
    const glm::vec2& TouchPosition() const { return m_touchPosition; }
    const glm::vec2& TouchDelta() const { return m_touchDelta; }
    const glm::vec2& GestureStartPosition() const { return m_gestureStartPosition; }
    const glm::vec2& GestureStartPositionDelta() const { return m_gestureStartPositionDelta; }
    // The offset that made the last swipe.
    glm::vec2 TouchVector() const { return m_lastGestureLength; }
    const glm::vec3& Tilt() const { return m_tilt; }
    static float NumRawTouches();

    bool GestureDetected() const;
    bool GestureTimedOut() const { return m_gestureTime > m_gestureTimeout; }

    // --- Settings ---

    // The longest time in seconds from one tap to the next that makes a double tap. There is no limit while
    // the tutorial stops the game.
    float DoubleTapTimeLimit = 0;
    // Keeps following a finger while it is down, instead of the fastest one.
    bool DontSwapTouches = false;

    // Recomputes the swipe and tap distances from the screen's density.
    void SetSwipeDistanceScales(float swipeDistanceScaleHorizontal, float swipeDistanceScaleVertical);

    float GestureActivationLengthInPixelsHorizontal() const {
        return m_gestureActivationLengthInPixelsHorizontal;
    }
    void SetGestureActivationLengthInPixelsHorizontal(float length) {
        m_gestureActivationLengthInPixelsHorizontal = length;
    }
    float GestureActivationLengthInPixelsVertical() const {
        return m_gestureActivationLengthInPixelsVertical;
    }
    void SetGestureActivationLengthInPixelsVertical(float length) {
        m_gestureActivationLengthInPixelsVertical = length;
    }
    float TapDeactivationLengthInPixels() const { return m_tapDeactivationLengthInPixels; }
    void SetTapDeactivationLengthInPixels(float length) { m_tapDeactivationLengthInPixels = length; }
    float TapDeactivationTimeInSeconds() const { return m_tapDeactivationTimeInSeconds; }
    void SetTapDeactivationTimeInSeconds(float seconds) { m_tapDeactivationTimeInSeconds = seconds; }
    float GestureTimeout() const { return m_gestureTimeout; }
    void SetGestureTimeout(float seconds) { m_gestureTimeout = seconds; }

    // --- Control ---

    // Clears the readings and abandons the current gesture.
    void Reset();
    // Clears only the readings.
    void ResetGestureFlags();
    // These hide a reading from later readers in this frame. ConsumeTaps also covers the next updates.
    void ConsumeTap();
    void ConsumeTaps(int32_t numUpdates);
    void ConsumeSwipeLeft() { m_swipeLeft = false; }
    void ConsumeSwipeRight() { m_swipeRight = false; }
    void ConsumeJump() { m_jumpTimer = 0; }

    // Restarts the gesture at the current touch position. BeginGesture also gives it a new identifier.
    void ResetGesture();
    void BeginGesture();
    void EndGesture() { m_currentGestureIdentifier = 0; }

    // Lets a finger that stays down go on with any swipe, also on its way back.
    void ForgetLastSwipe();

    // No reading depends on the gyroscope; the tilt comes from the accelerometer.
    void RequestGyroEnabled();
    void RequestGyroDisabled();
    void HandleTilt();

private:
    struct TapDetectionData {
        glm::vec2 m_fingerDownPoint{0};
        float m_fingerDownTime = 0;
        int32_t m_fingerID = 0;
        bool m_tapInvalid = false; // it moved too far
        bool m_tapFinished = false;
        bool m_tapHold = false;
    };

    static constexpr std::size_t c_maxTapTouchesToProcess = 5;

    void ReadRawInput(std::span<const Touch> touches);
    const Touch& ChooseTouch(std::span<const Touch> touches) const;
    State HandleIdleState();
    State handleActiveTouchState();
    State HandleWaitingState(std::size_t numTouches);
    void UpdateGestures(const glm::vec2& offset);
    float LengthBeyondLastSwipe(GestureDirection direction) const;
    void ChangeLanesAutomatically();
    void HandleKey();

    void HandleTapDetection(std::span<const Touch> touches);
    void ProcessTapForTouch(const Touch& touch);
    void ReportTap(const glm::vec2& position);
    void SuppressConsumedTaps();

    std::vector<TapDetectionData> m_tapData;
    State m_currentState = State::Idle;
    State m_nextState = State::Idle;

    bool m_touched = false;
    glm::vec2 m_touchPosition{0};
    glm::vec2 m_touchDelta{0};
    glm::vec2 m_gestureStartPosition{0};
    glm::vec2 m_gestureStartPositionDelta{0};
    float m_gestureTime = 0;

    float m_gestureActivationLengthInPixelsHorizontal = 0;
    float m_gestureActivationLengthInPixelsVertical = 0;
    float m_tapDeactivationLengthInPixels = 0;
    float m_tapDeactivationTimeInSeconds = 0.25f;
    float m_gestureTimeout = 2;

    bool m_swipeLeft = false;
    bool m_swipeRight = false;
    bool m_swipeUp = false;
    bool m_swipeDown = false;
    float m_jumpTimer = 0;
    int32_t m_nextGestureIdentifier = 1;
    int32_t m_currentGestureIdentifier = 0;

    bool m_tap = false;
    bool m_doubleTap = false;
    float m_tapX = 0;
    float m_tapY = 0;
    float m_tapDuration = 0;
    float m_doubleTapTimer = 0;
    bool m_hold = false;
    float m_holdX = 0;
    float m_holdY = 0;
    float m_holdDuration = 0;

    int32_t m_numContinuousGestures = 0; // since the number of touches last changed
    GestureDirection m_lastGestureDirection = GestureDirection::None;
    int32_t m_newFinger = -1; // the last one that has landed since the last swipe
    glm::vec3 m_lastGestureLength{0};
    glm::vec2 m_offsetFromLastGesture{0}; // from where the last swipe began to the finger
    int32_t m_fingureIdForCurrentTouch = -1;
    std::size_t m_prevNumTouches = 0;
    glm::vec3 m_tilt{0};
    int32_t m_consumeTapsNumUpdates = 0;
    float m_debugAutoChangeLaneTimer = 0;
};

} // namespace Zephrun
