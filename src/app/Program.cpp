#include "app/Program.h"

#include "content/scoring/Dashing.h"
#include "content/scoring/Scoring.h"
#include "core/log/PQOutput.h"
#include "platform/Errors.h"
#include "platform/data/Resources.h"
#include "platform/device/Quality.h"
#include "platform/drawing/fonts/Font.h"
#include "platform/input/Input.h"
#include "platform/input/Typing.h"
#include "platform/interface/InputField.h"
#include "platform/text/Parse.h"
#include "platform/window/Screen.h"
#include "platform/window/SystemDialogs.h"
#include "presentation/tutorial/FTUEManager.h"
#include "profile/PlayerStats.h"
#include "publisher/session/MarovoPlugin.h"
#include "shell/flow/GameFlow.h"
#include "shell/flow/PauseSystem.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/OverlaySystem.h"

#include <cstdio>
#include <limits>
#include <malloc.h>
#include <sys/mman.h>
#include <thread>
#include <unistd.h>

namespace Zephrun {
namespace {

constexpr int longestSide = 8192; // in pixels; every driver supports this size

struct Milestone {
    const char* Line;
    bool (*IsReached)();
};
bool IsOpen(OverlayPageIdentifier overlay) { return OverlaySystem::Instance()->IsOpen(overlay); }
// A new player's first run, with the prompts of the tutorial.
constexpr Milestone milestones[] = {
    {"first picture", [] { return true; }},
    {"first page", [] { return MarovoPlugin::Instance().IsInitFinish(); }},
    {"first run", GameFlow::RunInProgress},
    {"asks for left", [] { return IsOpen(OverlayPageIdentifier::gesture_left); }},
    {"asks for right", [] { return IsOpen(OverlayPageIdentifier::gesture_right); }},
    {"asks for a jump", [] { return IsOpen(OverlayPageIdentifier::gesture_up); }},
    {"first jump", [] { return PlayerStats::GetStat(PlayerStats::Stat::JumpedInTheAir_Run) > 0; }},
    {"asks for a roll", [] { return IsOpen(OverlayPageIdentifier::gesture_down); }},
    {"asks for a dash", [] { return IsOpen(OverlayPageIdentifier::gesture_taps); }},
    {"first dash", [] { return Dashing::IsDashing(); }},
    {"tutorial complete", [] { return !FTUEManager::GameplayTutorialInProgress(); }},
    {"score 50", [] { return Scoring::Instance()->GetTotalScore() >= 50; }},
};

#ifdef __GLIBC__
constexpr int megabyte = 1 << 20;
constexpr int startMemory = 32 * megabyte; // about what the game allocates until its first picture
void* s_startMemory = nullptr;
#endif

// Much of the time until the first picture is spent on touching new memory. Large pages make that quicker,
// but need a heap that grows in one piece.
void ReserveStartMemory() {
#ifdef __GLIBC__
    mallopt(M_TOP_PAD, startMemory);
    void* const block = std::malloc(megabyte / 2); // makes the heap grow by the padding
    s_startMemory = reinterpret_cast<void*>(reinterpret_cast<std::uintptr_t>(block) & -sysconf(_SC_PAGESIZE));
    madvise(s_startMemory, startMemory, MADV_HUGEPAGE);
    std::free(block);
#endif
}

// By default glibc raises its thresholds whenever a large block is freed, and gives each thread a heap of its
// own. Every worker thread would then keep the memory of the largest pictures that it has rasterised.
void LimitUnusedMemory() {
#ifdef __GLIBC__
    // Above the size of what the graphics driver allocates in every frame.
    mallopt(M_MMAP_THRESHOLD, megabyte);
    mallopt(M_TRIM_THRESHOLD, 2 * megabyte);
    mallopt(M_ARENA_MAX, 2);
#endif
}

} // namespace

constexpr char ProgramOptions::Help[] = "The game takes these options:\n"
                                        "  --scene NAME      start with this scene of data/scenes\n"
                                        "  --width PIXELS    the width of the window\n"
                                        "  --height PIXELS   the height of the window\n"
                                        "  --picture FILE    write a screenshot without opening a window\n"
                                        "  --after SECONDS   how long the game runs before the screenshot\n"
                                        "  --help            show this list";

ProgramOptions ProgramOptions::Read(int count, char** arguments) {
    ProgramOptions options;
    for (int i = 1; i < count; i += 2) {
        const std::string_view name = arguments[i];
        const std::string_view value = i + 1 < count ? arguments[i + 1] : "";
        const double seconds = ParseNumber<double>(value).value_or(0);
        const int pixels = ParseNumber<int32_t>(value).value_or(0);
        const bool isSide = pixels > 0 && pixels <= longestSide;
        if (name == "--help") {
            options.ShowsHelp = true;
            break;
        }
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
        else
            throw InvalidArgumentError(Format("Wrong option: {0} {1}\n{2}", name, value, Help));
    }
    return options;
}

Program::Program(const ProgramOptions& options) : m_options(options) {
    LimitUnusedMemory();
    ReserveStartMemory();
    PQOutput::SetUpConsole();
    Font::Preload(); // loads on worker threads while the window opens
    if (options.Picture.empty())
        m_window.emplace("Zephrun", options.Size);
    else
        m_offscreen.emplace(options.Size);
    m_renderer.emplace();
}

int Program::Run() {
    try {
        RunGame();
        return 0;
    } catch (const std::exception& error) {
        Console::NotifyUser(error.what());
        if (m_window) ShowError(error.what());
        return 1;
    }
}

void Program::RunGame() {
    m_game.emplace(m_window ? &*m_renderer : nullptr, /*hasSound*/ m_window.has_value());
    m_game->Launch(m_options.Scene);
    if (m_window)
        RunInWindow();
    else
        RunForPicture();
}

void Program::RunInWindow() {
    Engine& engine = m_game->Engine();
    m_lastTime = Clock::now();
    while (!engine.IsQuitting()) {
        ReadInput();
        if (m_window->IsCloseRequested() && GameHost::IsReadyToQuit()) engine.Quit();
        if (m_window->IsHidden() || engine.IsQuitting()) continue;

        m_renderer->SetSamples(m_msaa.IsOn() ? Quality::MsaaSamples() : 1);
        m_renderer->BeginFrame(m_window->Size());
        if (SystemDialogs::Get().Current()) {
            m_dialogPainter.Draw(SystemDialogs::Get(), *m_renderer);
        } else {
            const double seconds = TakeElapsedSeconds();
            WatchFrameRate(seconds);
            m_game->RunFrame(seconds);
        }
        m_window->Swap();
        ReportProgress();
        if (!m_isDataChecked) CheckData();
        WaitForNextFrame();
    }
}

void Program::RunForPicture() {
    Screen::Set(m_offscreen->Size());
    constexpr double frame = 1.0 / 60;
    for (double time = 0; time < m_options.After && !m_game->Engine().IsQuitting(); time += frame) {
        m_game->RunFrame(frame);
        if (!m_isDataChecked) CheckData();
    }
    m_game->Photograph(*m_renderer).SavePng(m_options.Picture);
}

void Program::CheckData() {
    if (!m_dataCheck) m_dataCheck.emplace(GameHost::FindData(), m_options.Scene);
    // The greeting keeps moving meanwhile. It loads the other scenes after three seconds, which must not meet
    // a broken file, and any other first scene may need every file at once.
    const bool isGreeting = m_options.Scene == GameHost::FirstScene && Time::Real() < 2.5;
    m_dataCheck->ReadFor(isGreeting ? Time::UnscaledDelta() / 3 : std::numeric_limits<double>::infinity());
    m_isDataChecked = m_dataCheck->IsComplete();
    if (!m_isDataChecked) return;
    m_dataCheck.reset();
    Resources::ReleaseUnused(); // what only the check has loaded
}

// Shows why the game has ended until the player closes the window.
void Program::ShowError(const std::string& reason) {
    m_game.reset();
    Engine engine; // the dialog needs one
    SystemDialogs& dialogs = SystemDialogs::Get();
    dialogs.Ask(
        {.Title = "游戏无法运行",
         .Text =
             "游戏的文件或设置有错误。请重新安装游戏；如果你修改过文件，请按下面的说明改正。\n\n" + reason,
         .Yes = "关闭",
         .OnAnswered = [&](bool) { engine.Quit(); },
         .IsPage = true});
    while (!m_window->IsCloseRequested()) {
        m_window->ReadEvents(dialogs.TouchInput(), std::chrono::milliseconds(30));
        Screen::Set(m_window->Size(), m_window->DotsPerInch());
        engine.RunFrame(TakeElapsedSeconds()); // the dialog takes no tap before the player has seen it
        dialogs.Update(std::ranges::count(m_window->PressedKeys(), Key::Escape) > 0);
        if (engine.IsQuitting()) return;
        m_renderer->BeginFrame(m_window->Size());
        m_dialogPainter.Draw(dialogs, *m_renderer);
        m_window->Swap();
    }
}

void Program::ReadInput() {
    // A suspended game only waits for events, so it can sleep.
    const int wait = m_window->IsHidden() ? 100 : SystemDialogs::Get().Current() ? 30 : 0;
    std::optional<glm::vec2> caret = Typing::CaretPosition();
    // With a real keyboard, the player can type into a field without a tap on it. A phone's would cover the
    // page.
    if (!caret && InputField::ForTyping() && !Window::HasScreenKeyboard()) caret = glm::vec2(0);
    m_window->SetTypingPosition(caret);
    m_window->ReadEvents(m_game->TouchTarget(), std::chrono::milliseconds(wait));
    Screen::Set(m_window->Size(), m_window->DotsPerInch());
    // Time spent suspended counts as real time, but must not lengthen the next frame.
    if (m_game->Engine().IsSuspended()) m_game->RunFrame(TakeElapsedSeconds());
    const bool isBackPressed = std::ranges::count(m_window->PressedKeys(), Key::Escape) > 0;
    m_game->HandleInput(isBackPressed, m_window->IsHidden());
    if (m_game->Engine().IsSuspended()) return;
    if (m_window->HasLostFocus() && PauseSystem::NotNull()) PauseSystem::Instance()->PauseUnattendedRun();
    for (const Key key : m_window->PressedKeys()) Input::PressKey(key);
    for (const Keystroke& keystroke : m_window->Keystrokes()) Typing::Press(keystroke);
    if (m_window->WheelNotches() != glm::vec2(0))
        Input::TurnWheel({m_window->MousePosition(), m_window->WheelNotches()});
    Input::SetTilt(m_window->IsHeld(Key::Right) - m_window->IsHeld(Key::Left));
}

void Program::WatchFrameRate(double frameSeconds) {
    const bool wasInRun = std::exchange(m_isInRun, GameFlow::RunInProgress());
    if (m_isInRun && !wasInRun) m_msaa.StartRun();
    if (!m_isInRun || PauseSystem::IsGamePaused()) return;
    m_msaa.AddFrame(frameSeconds, 1.0 / std::clamp(Time::TargetFrameRate(), 1, m_window->RefreshRate()));
}

void Program::WaitForNextFrame() {
    // With vertical sync the display may be slightly faster than its nominal rate, and no frame may miss it.
    const int rate = std::max(Time::TargetFrameRate(), 1) + (m_window->HasVSync() ? 1 : 0);
    m_nextFrame = std::max(m_nextFrame + std::chrono::microseconds(1'000'000 / rate), Clock::now());
    if (m_nextFrame >= m_nextTrim && !GameFlow::RunInProgress()) TrimHeap();
    std::this_thread::sleep_until(m_nextFrame);
}

// Loading and runs leave free memory between the blocks in use, which glibc keeps. Returning it takes a few
// milliseconds, which a page has between two frames.
void Program::TrimHeap() {
    m_nextTrim = m_nextFrame + std::chrono::seconds(20);
#ifdef __GLIBC__
    mallopt(M_TOP_PAD, megabyte / 8);                     // the default
    madvise(s_startMemory, startMemory, MADV_NOHUGEPAGE); // or the system would fill the gaps again
    malloc_trim(0);
#endif
}

// Returns the real time since the last call.
double Program::TakeElapsedSeconds() {
    const Clock::time_point now = Clock::now();
    return std::chrono::duration<double>(now - std::exchange(m_lastTime, now)).count();
}

// Prints each milestone once and in order, for scripts that start and play the game.
void Program::ReportProgress() {
    for (; m_nextMilestone < std::size(milestones) && milestones[m_nextMilestone].IsReached();
         ++m_nextMilestone) {
        std::puts(milestones[m_nextMilestone].Line);
        std::fflush(stdout);
    }
}

} // namespace Zephrun
