#pragma once

#include "core/Platform.h"

namespace platform {
class Text;
}

namespace Zephrun {

// The base class of status texts that are renewed at an interval. Without a text on the same object it
// disables itself.
class TimedStatusText : public Component {
    REFLECTED
protected:
    explicit TimedStatusText(float interval) : updateInterval(interval) {}
    void OnStart() override;
    // Counts down the time to the next update. Returns whether the text is due.
    bool IsDue(float passedSeconds);

    float updateInterval; // in seconds
    Ref<Text> m_text;

private:
    float m_timeleft = 0;
};

// Shows the average frame rate.
class FPSText : public TimedStatusText {
    REFLECTED
public:
    FPSText() : TimedStatusText(0.5f) {}

protected:
    void OnFrame() override;

private:
    float m_accum = 0; // the sum of the frame rates of `m_frames` frames
    int32_t m_frames = 0;
};

// Shows the game's clock, and by its colour whether the clock is trusted.
class PQTimeText : public TimedStatusText {
    REFLECTED
public:
    PQTimeText() : TimedStatusText(1) {}

protected:
    void OnFrame() override;
};

// Shows the ids of the device, with their middle part masked. Each text is optional.
class DisplayIDDebug : public Component {
    REFLECTED
protected:
    void OnCreate() override;

private:
    Ref<Object> advertiserId;
    Ref<Object> deviceID;
    Ref<Object> backupID;
};

} // namespace Zephrun
