#include "runner/input/SimpleGestureMonitor.h"

#include "shell/time/TimeDelta.h"
#include "shell/time/TimeScaler.h"

namespace Zephrun {

void SimpleGestureMonitor::HandleTapDetection(std::span<const Touch> touches) {
    // The tutorial stops the game until the player taps twice, and must not wait forever for a slow one.
    if (TimeScaler::Game() > 0) m_doubleTapTimer -= TimeDelta::Independent();
    for (TapDetectionData& data : m_tapData) data.m_tapFinished = true; // unless its touch is still listed
    for (const Touch& touch : touches) ProcessTapForTouch(touch);

    for (const TapDetectionData& data : m_tapData) {
        if (data.m_tapFinished) {
            if (!data.m_tapInvalid) ReportTap(data.m_fingerDownPoint);
        } else if (data.m_tapHold && !m_hold) {
            m_hold = true;
            m_holdX = data.m_fingerDownPoint.x;
            m_holdY = data.m_fingerDownPoint.y;
            m_holdDuration = data.m_fingerDownTime;
        } else {
            m_tapDuration = data.m_fingerDownTime;
        }
    }
    std::erase_if(m_tapData, [](const TapDetectionData& data) { return data.m_tapFinished; });
}

void SimpleGestureMonitor::ProcessTapForTouch(const Touch& touch) {
    const auto data = std::ranges::find(m_tapData, touch.FingerId, &TapDetectionData::m_fingerID);
    if (data == m_tapData.end()) {
        if (m_tapData.size() < c_maxTapTouchesToProcess)
            m_tapData.push_back({.m_fingerDownPoint = touch.Position, .m_fingerID = touch.FingerId});
        return;
    }
    data->m_tapFinished = touch.State == Touch::Phase::Ended || touch.State == Touch::Phase::Cancelled;
    if (data->m_tapFinished) return;
    data->m_fingerDownTime += TimeDelta::Independent();
    if (data->m_tapInvalid) return;
    data->m_tapInvalid =
        glm::distance(touch.Position, data->m_fingerDownPoint) > m_tapDeactivationLengthInPixels;
    if (data->m_fingerDownTime > m_tapDeactivationTimeInSeconds) data->m_tapHold = true;
}

// Only the first tap of a frame counts. A double tap does not restart the timer.
void SimpleGestureMonitor::ReportTap(const glm::vec2& position) {
    if (m_tap) return;
    m_tap = true;
    m_tapX = position.x;
    m_tapY = position.y;
    m_doubleTap = m_doubleTapTimer > 0;
    if (!m_doubleTap) m_doubleTapTimer = DoubleTapTimeLimit;
}

void SimpleGestureMonitor::ConsumeTap() {
    m_tap = m_hold = false;
    m_tapDuration = m_holdDuration = 0;
}

void SimpleGestureMonitor::ConsumeTaps(int32_t numUpdates) {
    m_tap = m_hold = false;
    m_holdDuration = 0;
    m_consumeTapsNumUpdates = numUpdates;
}

void SimpleGestureMonitor::SuppressConsumedTaps() {
    if (m_consumeTapsNumUpdates <= 0) return;
    ConsumeTap();
    --m_consumeTapsNumUpdates;
}

} // namespace Zephrun
