#include "app/Program.h"

#include "core/log/PQOutput.h"
#include "platform/Errors.h"
#include "platform/animation/Animation.h"
#include "platform/data/Resources.h"
#include "platform/device/Quality.h"
#include "platform/drawing/fonts/Font.h"
#include "platform/drawing/pictures/Workers.h"
#include "platform/files/SettingsFile.h"
#include "platform/input/Input.h"
#include "platform/interface/InterfaceModule.h"
#include "platform/objects/Layers.h"
#include "platform/physics/Physics.h"
#include "platform/sound/SoundModule.h"
#include "platform/text/Parse.h"
#include "platform/window/Offscreen.h"
#include "platform/window/Screen.h"
#include "platform/window/SystemDialogs.h"
#include "platform/window/Window.h"
#include "platform/world/World.h"
#include "publisher/session/MarovoPlugin.h"
#include "shell/LayerNames.h"
#include "shell/text/CultureHack.h"
#include "standins/PublisherStandIn.h"

#include <chrono>
#include <cstdio>
#include <thread>

using namespace platform;

namespace {

using Clock = std::chrono::steady_clock;

constexpr int longestSide = 8192; // that every driver draws

// The data stands beside the sources, above the folder that the program was built in.
std::filesystem::path FindData() {
    std::filesystem::path folder = std::filesystem::canonical("/proc/self/exe").parent_path();
    while (!std::filesystem::is_regular_file(folder / "data/settings.xml")) {
        if (folder == folder.root_path()) throw Error("The folder \"data\" of the game is missing.");
        folder = folder.parent_path();
    }
    return folder / "data";
}

bool IsBackPressed(const Window& window) { return std::ranges::count(window.PressedKeys(), Key::Escape) > 0; }

} // namespace

ProgramOptions ProgramOptions::Read(int count, char** arguments) {
    ProgramOptions options;
    for (int i = 1; i < count; i += 2) {
        const std::string_view name = arguments[i];
        const std::string_view value = i + 1 < count ? arguments[i + 1] : "";
        const double seconds = ParseNumber<double>(value).value_or(0);
        const int pixels = ParseNumber<int32_t>(value).value_or(0);
        const bool isSide = pixels > 0 && pixels <= longestSide;
        if (name == "--scene" && !value.empty())
            options.Scene = value;
        else if (name == "--picture" && !value.empty())
            options.Picture = value;
        else if (name == "--after" && seconds > 0 && std::isfinite(seconds))
            options.After = seconds;
        else if (name == "--width" && isSide)
            options.Size.x = pixels;
        else if (name == "--height" && isSide)
            options.Size.y = pixels;
        else {
            throw InvalidArgumentError("The game takes --scene NAME, --width PIXELS, --height PIXELS, "
                                       "--picture FILE and --after SECONDS.");
        }
    }
    return options;
}

Program::Program(const ProgramOptions& options) : m_options(options) {
    Zephrun::PQOutput::SetUpConsole();
    Font::Preload(); // on threads of their own, while the window opens
    if (options.Picture.empty())
        m_window = std::make_unique<Window>("Zephrun", options.Size);
    else
        m_offscreen = std::make_unique<Offscreen>(options.Size);
    m_renderer = std::make_unique<Renderer>();
}

Program::~Program() { m_engine.Quit(); } // whatever the way out

void Program::Run() {
    SetUp();
    if (m_window)
        RunInWindow();
    else
        RunForPicture();
}

void Program::SetUp() {
    const std::filesystem::path data = FindData();
    SettingsFile::Load(data / "settings.xml");
    Resources::AddFolder(data);
    Layers::SetNames(Zephrun::LayerNames::All);
    Zephrun::CultureHackRuntime::FixCulture();
    Zephrun::PublisherStandIn::Announce();
    Font::Require();
    if (m_window) m_engine.AddModule<SoundModule>();
    m_engine.AddModule<Physics>();
    m_engine.AddModule<Animation>();
    m_engine.AddModule<WorldDrawing>(*m_renderer);
    m_engine.AddModule<InterfaceModule>(m_renderer.get());
    Scenes::Load(m_options.Scene, [this](const Scene* scene) { m_hasScene = scene != nullptr; });
}

void Program::RunInWindow() {
    m_lastTime = Clock::now();
    while (!m_engine.IsQuitting()) {
        if (SystemDialogs::Get().Current())
            AttendPanel();
        else
            ReadEvents();
        m_engine.SetSuspended(m_window->IsHidden() || SystemDialogs::Get().Current());
        if (m_window->IsCloseRequested()) m_engine.Quit();
        if (m_engine.IsSuspended() || m_engine.IsQuitting()) continue;

        Screen::Set(m_window->Size(), m_window->DotsPerInch());
        m_renderer->SetSamples(Quality::MsaaSamples());
        m_renderer->BeginFrame(m_window->Size());
        RunFrame(TakeSeconds());
        m_window->Swap();
        Report();
        WaitForNextFrame();
    }
}

void Program::RunFrame(double seconds) {
    m_engine.RunFrame(seconds);
    if (!m_hasScene) throw Error("The game cannot begin without its first scene.");
}

// Of real time, since the last call.
double Program::TakeSeconds() {
    const Clock::time_point now = Clock::now();
    return std::chrono::duration<double>(now - std::exchange(m_lastTime, now)).count();
}

void Program::ReadWindow(Touches& touches, std::chrono::milliseconds wait) {
    m_window->ReadEvents(touches, wait);
    // A suspension is real time, but no part of the frame behind it.
    if (m_engine.IsSuspended()) m_engine.RunFrame(TakeSeconds());
}

void Program::ReadEvents() {
    ReadWindow(Input::Device(), std::chrono::milliseconds(m_window->IsHidden() ? 100 : 0));
    if (IsBackPressed(*m_window)) Zephrun::PublisherStandIn::PressBack();
}

// In place of a frame.
void Program::AttendPanel() {
    SystemDialogs& panels = SystemDialogs::Get();
    ReadWindow(panels.TouchInput(), std::chrono::milliseconds(30));
    Screen::Set(m_window->Size(), m_window->DotsPerInch());
    panels.Update(IsBackPressed(*m_window));
    if (!panels.Current() || m_window->IsHidden()) return;
    m_renderer->BeginFrame(m_window->Size());
    m_panelPainter.Draw(panels, *m_renderer);
    m_window->Swap();
}

void Program::WaitForNextFrame() {
    // A screen that sets the pace may be a little faster than it says, and no picture must miss it.
    const int rate = std::max(Time::TargetFrameRate(), 1) + (m_window->HasVSync() ? 1 : 0);
    m_nextFrame = std::max(m_nextFrame + std::chrono::microseconds(1'000'000 / rate), Clock::now());
    std::this_thread::sleep_until(m_nextFrame);
}

void Program::RunForPicture() {
    Screen::Set(m_offscreen->Size());
    constexpr double frame = 1.0 / 60;
    for (double time = 0; time < m_options.After && !m_engine.IsQuitting(); time += frame) {
        m_renderer->BeginFrame(m_offscreen->Size());
        RunFrame(frame);
        // Time runs faster here than pictures are drawn.
        Workers::Get().Wait();
    }
    m_renderer->ReadScreen().SavePng(m_options.Picture);
}

// For scripts that wait for the game to stand.
void Program::Report() {
    const auto report = [](bool& done, bool stands, const char* line) {
        if (done || !stands) return;
        done = true;
        std::puts(line);
        std::fflush(stdout);
    };
    report(m_hasPicture, true, "first picture");
    report(m_hasPage, Zephrun::MarovoPlugin::Instance().IsInitFinish(), "first page");
}
