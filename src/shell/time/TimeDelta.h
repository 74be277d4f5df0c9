#pragma once

#include "core/Platform.h"
#include "platform/objects/Engine.h"

namespace Zephrun {

// The deltas of the frame: one that stands still with the game and one that goes on.
class TimeDelta : public Component {
    REFLECTED
public:
    // Before everything that reads it.
    static constexpr int FrameOrder = -1000;

    // Scaled game time; inside a physics step the step's length.
    static float Delta();
    static float Fixed();
    // Real time by the system factor, at most 0.1 s: for what keeps its pace while the game is paused or
    // slowed.
    static float Independent() { return Engine::State<Measure>().Delta; }

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    struct Measure {
        float Delta = 0;
        double PreviousTime = 0;
    };
    static constexpr float s_maximumTimeStep = 0.1f;
};

} // namespace Zephrun
