#pragma once

#include "core/Platform.h"
#include "platform/objects/Engine.h"

namespace Zephrun {

// Provides the frame's delta times: one that stops when the game is paused, and one that keeps running.
class TimeDelta : public Component {
    REFLECTED
public:
    // Updates before every component that reads the delta.
    static constexpr int FrameOrder = -1000;

    // Scaled game time. During a physics step this returns the step's length.
    static float Delta();
    static float Fixed();
    // Real time multiplied by the system time scale, capped at 0.1 s. Use it for anything that must keep its
    // speed while the game is paused or slowed down.
    static float Independent() { return Engine::State<Timing>().Delta; }

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    struct Timing {
        float Delta = 0;
        double PreviousTime = 0;
    };
    static constexpr float s_maximumTimeStep = 0.1f;
};

} // namespace Zephrun
