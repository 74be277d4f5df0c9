#pragma once

#include "core/Platform.h"

namespace Zephrun {

// Updates the gesture monitor once per frame.
class InputController : public Component {
    REFLECTED
public:
    // Runs after TimeDelta and before every reader of gestures.
    static constexpr int FrameOrder = -900;

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    float m_doubleTapTimeLimit = 0.5f; // seconds
};

} // namespace Zephrun
