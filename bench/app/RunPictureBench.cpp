// Plays and draws a busy run at 720 x 1280: the runner dashes through enemies and obstacles with every
// power-up on. The variant with a window includes the buffer swap, and needs a display that is higher than
// the window: xvfb-run -s "-screen 0 1280x1400x24".
#include "content/abilities/Magnetizer.h"
#include "content/scoring/Dashing.h"
#include "platform/Errors.h"
#include "platform/device/Quality.h"
#include "platform/interface/InterfaceModule.h"
#include "platform/window/Offscreen.h"
#include "platform/window/Screen.h"
#include "platform/window/Window.h"
#include "platform/world/World.h"
#include "runner/character/Character.h"
#include "runner/character/Team.h"
#include "shell/flow/GameFlow.h"
#include "tests/Autopilot.h"

#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>
#include <ctime>
#include <numeric>

namespace {

using namespace Zephrun;

constexpr glm::ivec2 pictureSize{720, 1280};

double ClockSeconds(clockid_t clock) {
    timespec time{};
    clock_gettime(clock, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

// Draws and measures its own frames, and so leaves out the time that the autopilot spends thinking.
class DrawnGame : public GameDriver {
public:
    explicit DrawnGame(Window* window) : m_window(window) {}

    void RunFrame() override {
        if (!IsDrawing) return GameDriver::RunFrame();
        const double start = ClockSeconds(CLOCK_MONOTONIC);
        MainThreadSeconds -= ClockSeconds(CLOCK_THREAD_CPUTIME_ID);
        AllThreadsSeconds -= ClockSeconds(CLOCK_PROCESS_CPUTIME_ID);
        GameDriver::RunFrame();
        Draw();
        AllThreadsSeconds += ClockSeconds(CLOCK_PROCESS_CPUTIME_ID);
        MainThreadSeconds += ClockSeconds(CLOCK_THREAD_CPUTIME_ID);
        FrameSeconds.push_back(ClockSeconds(CLOCK_MONOTONIC) - start);
    }

    void ResetTimes() {
        FrameSeconds.clear();
        MainThreadSeconds = AllThreadsSeconds = 0;
    }

    bool IsDrawing = false;
    std::vector<double> FrameSeconds;
    double MainThreadSeconds = 0; // CPU time
    double AllThreadsSeconds = 0;

private:
    void Draw() {
        m_renderer.SetSamples(Quality::MsaaSamples());
        m_renderer.BeginFrame(pictureSize);
        m_world.Draw();
        m_interface.Draw();
        if (m_window)
            m_window->Swap();
        else
            m_renderer.ReadScreen(); // waits for the driver
    }

    Window* m_window;
    Renderer m_renderer;
    WorldDrawing m_world{m_renderer};
    InterfaceModule m_interface{&m_renderer};
};

void PlayBusily(Autopilot& autopilot, int seconds) {
    for (; seconds > 0 && GameFlow::Instance()->RunInProgress(); --seconds) {
        Character& runner = *Team::RunningCharacter();
        if (!runner.IsInShieldMode()) runner.SetShieldMode(true);
        if (!runner.IsInMagnetMode()) runner.SetMagnetMode(true, MagneticObject::Rings);
        if (!runner.IsInScoreDoublerMode()) runner.SetScoreDoublerMode(true);
        if (!Dashing::IsDashing()) Dashing::Instance()->RequestInstantDash();
        autopilot.PlayFor(1);
    }
}

void MeasureBusyRun(benchmark::State& state, Window* window) {
    DrawnGame game(window);
    game.Start();
    game.StartRun();
    Autopilot autopilot(game);
    autopilot.PlayFor(60); // the first sections are almost empty
    game.IsDrawing = true;
    PlayBusily(autopilot, 3); // compiles the shaders
    game.ResetTimes();
    for (auto _ : state) PlayBusily(autopilot, 15);
    if (!GameFlow::Instance()->RunInProgress()) return state.SkipWithError("The run ended early");

    std::vector<double>& frames = game.FrameSeconds;
    std::ranges::sort(frames);
    const auto count = static_cast<double>(frames.size());
    state.SetIterationTime(frames[frames.size() / 2]);
    state.counters["fps"] = count / std::reduce(frames.begin(), frames.end());
    state.counters["p99_ms"] = frames[frames.size() * 99 / 100] * 1e3;
    state.counters["main_cpu_ms"] = game.MainThreadSeconds / count * 1e3;
    state.counters["all_cpu_ms"] = game.AllThreadsSeconds / count * 1e3;
    state.counters["samples"] = Quality::MsaaSamples();
}

void BusyRunOffscreen(benchmark::State& state) {
    const Offscreen screen(pictureSize);
    MeasureBusyRun(state, nullptr);
}

void BusyRunInWindow(benchmark::State& state) {
    std::optional<Window> window;
    try {
        window.emplace("Busy run", pictureSize);
    } catch (const Error& error) {
        return state.SkipWithError(error.what());
    }
    if (window->Size() != pictureSize) return state.SkipWithError("The display is too small for the window");
    MeasureBusyRun(state, &*window);
}

// The time column shows the median frame. The CPU counters are per frame.
BENCHMARK(BusyRunOffscreen)->Iterations(1)->UseManualTime()->Unit(benchmark::kMillisecond);
BENCHMARK(BusyRunInWindow)->Iterations(1)->UseManualTime()->Unit(benchmark::kMillisecond);

} // namespace
