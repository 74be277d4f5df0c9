#pragma once

#include "core/systems/MonoSingleton.h"
#include "platform/objects/Engine.h"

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
    static float Game() { return Shared().Game; }
    static void SetGame(float scale);
    static float Pause() { return Shared().Pause; }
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

    // What outlives the component.
    struct Factors {
        float Game = 1;
        float Pause = 1;
        Ref<TimeScaler> Scaler; // has started
    };
    static Factors& Shared() { return Engine::State<Factors>(); }

    float m_systemScale = 1;
    float m_gamePlayScale = 1;
};

} // namespace Zephrun
