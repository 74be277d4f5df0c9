#pragma once

#include "platform/drawing/Renderer.h"
#include "platform/files/DataFolderLock.h"
#include "platform/objects/Engine.h"
#include "platform/window/SystemDialogPainter.h"

#include <chrono>
#include <filesystem>
#include <memory>
#include <string>

namespace platform {
class Offscreen;
class Touches;
class Window;
} // namespace platform

// What the command line may ask for.
struct ProgramOptions {
    std::string Scene = "start"; // the first one
    // In place of a window: a picture of what stands after so many seconds of play.
    std::string Picture;
    double After = 1;
    glm::ivec2 Size{720, 1280};

    // Raises an InvalidArgumentError that says what is allowed.
    static ProgramOptions Read(int count, char** arguments);
};

// Sets the engine up with the game's data and runs it until somebody quits.
class Program {
public:
    explicit Program(const ProgramOptions& options);
    ~Program();

    void Run();

private:
    void SetUp();
    void RunInWindow();
    void WaitForNextFrame();
    void RunForPicture();
    void RunFrame(double seconds);
    double TakeSeconds();
    void ReadWindow(platform::Touches& touches, std::chrono::milliseconds wait);
    void ReadEvents();
    void AttendPanel();
    void Report();

    const platform::DataFolderLock m_dataFolderLock; // first, so that a second instance stops before any work
    const ProgramOptions m_options;
    std::unique_ptr<platform::Window> m_window;
    std::unique_ptr<platform::Offscreen> m_offscreen;
    platform::Engine m_engine;
    std::unique_ptr<platform::Renderer> m_renderer;
    std::chrono::steady_clock::time_point m_lastTime;
    std::chrono::steady_clock::time_point m_nextFrame;
    bool m_hasScene = false;
    bool m_hasPicture = false;
    bool m_hasPage = false;
    platform::SystemDialogPainter m_panelPainter;
};
