#pragma once

#include "platform/device/Quality.h"
#include "platform/interface/InterfaceModule.h"
#include "platform/window/Window.h"
#include "platform/world/World.h"
#include "tests/GameDriver.h"

#include <ctime>

// Draws and measures its own frames, and so leaves out the time that the autopilot spends thinking. Without a
// window, the caller provides an Offscreen context.
class DrawnGame : public GameDriver {
public:
    static constexpr glm::ivec2 PictureSize{720, 1280};

    explicit DrawnGame(platform::Window* window) : m_window(window) {}

    void RunFrame() override {
        if (!IsDrawing) return GameDriver::RunFrame();
        const double start = ClockSeconds(CLOCK_MONOTONIC);
        const double threadStart = ClockSeconds(CLOCK_THREAD_CPUTIME_ID);
        AllThreadsSeconds -= ClockSeconds(CLOCK_PROCESS_CPUTIME_ID);
        GameDriver::RunFrame();
        Draw();
        AllThreadsSeconds += ClockSeconds(CLOCK_PROCESS_CPUTIME_ID);
        MainThreadSeconds.push_back(ClockSeconds(CLOCK_THREAD_CPUTIME_ID) - threadStart);
        FrameSeconds.push_back(ClockSeconds(CLOCK_MONOTONIC) - start);
    }

    void ResetTimes() {
        FrameSeconds.clear();
        MainThreadSeconds.clear();
        AllThreadsSeconds = 0;
    }

    // The renderer frees the meshes and textures that it has not drawn for some hundred frames. Its count
    // stands still while nothing is drawn.
    void ExpireGpuCaches() {
        for (int frame = 0; frame < 2000; ++frame) m_renderer.BeginFrame(PictureSize);
    }

    bool IsDrawing = false;
    int Samples = platform::Quality::MsaaSamples(); // per pixel
    std::vector<double> FrameSeconds;
    std::vector<double> MainThreadSeconds; // CPU time of each frame
    double AllThreadsSeconds = 0;          // CPU time of all frames

private:
    static double ClockSeconds(clockid_t clock) {
        timespec time{};
        clock_gettime(clock, &time);
        return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
    }

    void Draw() {
        m_renderer.SetSamples(Samples);
        m_renderer.BeginFrame(PictureSize);
        m_world.Draw();
        m_interface.Draw();
        if (m_window)
            m_window->Swap();
        else
            m_renderer.ReadScreen(); // waits for the driver
    }

    platform::Window* m_window;
    platform::Renderer m_renderer;
    platform::WorldDrawing m_world{m_renderer};
    platform::InterfaceModule m_interface{&m_renderer};
};
