#pragma once

#include "core/systems/MonoSingleton.h"

namespace Zephrun {

// The engine's time scale is the product of four factors, each with an owner: the system's, the game's (the
// tutorial's slow motion), the pause's and the one that freezes the run while the team swaps.
class TimeScaler : public MonoSingleton<TimeScaler> {
    REFLECTED
public:
    static constexpr int StartOrder = -1000;
    // After all others, so that the next frame runs as this one has left the factors.
    static constexpr int LateOrder = 1000;

    // At 0 no state machine runs.
    static float Game() { return s_gameScale; }
    static void SetGame(float scale);
    static float Pause() { return s_pauseScale; }
    static void SetPause(float scale);
    static float System();

    // Both take effect at the end of the frame.
    static void FreezeGame() { SetGamePlay(0); }
    static void UnfreezeGame() { SetGamePlay(1); }

    void SetTimeScale();

protected:
    void OnStart() override;
    void OnLate() override { SetTimeScale(); }

private:
    static void SetGamePlay(float scale);

    // These outlive the component.
    static inline float s_gameScale = 1;
    static inline float s_pauseScale = 1;
    static inline Ref<TimeScaler> s_scaler; // has started

    float m_systemScale = 1;
    float m_gamePlayScale = 1;
};

} // namespace Zephrun
