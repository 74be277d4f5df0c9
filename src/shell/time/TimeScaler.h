#pragma once

#include "core/systems/MonoSingleton.h"
#include "platform/objects/Engine.h"

namespace Zephrun {

// Sets the engine's time scale to the product of four independent factors: system, game (the tutorial's slow
// motion), pause, and gameplay (freezes the run during a team swap).
class TimeScaler : public MonoSingleton<TimeScaler> {
    REFLECTED
public:
    static constexpr int StartOrder = -1000;
    // Runs after all other components, so that the next frame uses the factors' final values from this frame.
    static constexpr int LateOrder = 1000;

    // State machines do not update while this is 0.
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

    // State that outlives the component.
    struct Factors {
        float Game = 1;
        float Pause = 1;
        Ref<TimeScaler> Scaler; // set once the component has started
    };
    static Factors& Shared() { return Engine::State<Factors>(); }

    float m_systemScale = 1;
    float m_gamePlayScale = 1;
};

} // namespace Zephrun
