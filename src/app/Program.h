#pragma once

#include "app/DataCheck.h"
#include "app/GameHost.h"
#include "platform/device/AdaptiveMsaa.h"
#include "platform/drawing/Renderer.h"
#include "platform/files/DataFolderLock.h"
#include "platform/window/Offscreen.h"
#include "platform/window/SystemDialogPainter.h"
#include "platform/window/Window.h"

#include <chrono>
#include <optional>
#include <string>

namespace Zephrun {

// The command line's options.
struct ProgramOptions {
    static const char Help[]; // lists them for the user

    bool ShowsHelp = false; // and does nothing else
    std::string Scene{GameHost::FirstScene};
    // If set, no window opens: the game runs for `After` seconds and writes a screenshot to this file.
    std::string Picture;
    double After = 1;
    glm::ivec2 Size{720, 1280};

    // Throws an InvalidArgumentError that names the wrong option and lists the valid ones.
    static ProgramOptions Read(int count, char** arguments);
};

// The desktop program: opens the window and runs the game's main loop until it quits.
class Program {
public:
    explicit Program(const ProgramOptions& options);

    // Returns the exit code. An error that ends the game is printed, and shown until the window is closed.
    int Run();

private:
    using Clock = std::chrono::steady_clock;

    void RunGame();
    void RunInWindow();
    void RunForPicture();
    void CheckData();
    void ShowError(const std::string& reason);
    void ReadInput();
    void WatchFrameRate(double frameSeconds);
    void WaitForNextFrame();
    void TrimHeap();
    double TakeElapsedSeconds();
    void ReportProgress();

    const platform::DataFolderLock m_dataFolderLock; // first, so that a second instance stops before any work
    const ProgramOptions m_options;
    std::optional<platform::Window> m_window;
    std::optional<platform::Offscreen> m_offscreen;
    std::optional<platform::Renderer> m_renderer;
    std::optional<GameHost> m_game;
    std::optional<DataCheck> m_dataCheck; // from the first picture until all files are read
    bool m_isDataChecked = false;
    platform::SystemDialogPainter m_dialogPainter;
    platform::AdaptiveMsaa m_msaa;
    bool m_isInRun = false; // in the last frame
    Clock::time_point m_lastTime;
    Clock::time_point m_nextFrame;
    Clock::time_point m_nextTrim;
    std::size_t m_nextMilestone = 0;
};

} // namespace Zephrun
