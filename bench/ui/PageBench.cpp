// Measures opening a page and leaving it idle.
#include "app/GameHost.h"
#include "platform/data/Resources.h"
#include "platform/drawing/pictures/Workers.h"
#include "platform/interface/CanvasPainter.h"
#include "platform/interface/InterfaceModule.h"
#include "shell/time/TimeDelta.h"
#include "tests/GameDriver.h"
#include "tests/TestFolder.h"
#include "ui/loading/GuiPageRegistry.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/scene/GuiInitializer.h"
#include "ui/scene/GuiPageCamera.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/transitions/FadeTransition.h"

#include <benchmark/benchmark.h>

#include <chrono>
#include <filesystem>
#include <fstream>

namespace {

using namespace Zephrun;

// A dialog with 300 objects and 60 bindings, in a temporary data folder.
class Pages {
public:
    // Writes the dialog as a scene file, sets up the objects around it by hand, then opens it and
    // lets it settle, so a new instance starts with the page open.
    Pages() {
        std::string rows;
        for (int i = 0; i < 50; ++i) {
            // Each row makes six objects: the row, two pictures or texts on either side of its
            // title, and a button with its label. One of the texts is bound, so 50 rows give 300
            // objects and 50 bindings.
            rows += R"(<image rect="top 0 0 * 60" sprite="interface/button_paper">
                         <image rect="left 8 0 40 40" sprite="icons/gold_ring"/>
                         <text rect="fill 60 0 200 0" text="{page.m_title}"/>
                         <text rect="fill 200 0 120 0" text="12,480"/>
                         <button rect="right 8 0 100 50" sprite="interface/button_gold"><text text="前往"/></button>
                       </image>)";
        }
        // Ten more bound texts bring the number of bindings to 60.
        for (int i = 0; i < 10; ++i) rows += R"(<text rect="top 0 0 * 4" text="{page.m_informationLabel}"/>)";
        std::filesystem::create_directories(m_folder / "scenes");
        // The stream is a temporary that is destroyed at the end of the statement, which closes
        // the file before the page is opened.
        std::ofstream(m_folder / "scenes/s_dialog_tickets.xml")
            << R"(<page kind="Dialog" id="tickets"><DialogGeneralInformation/><column rect="top 0 0 600 0">)"
            << rows << "</column></page>";
        GameHost::AddDataFolders();
        Resources::AddFolder(m_folder.Path());

        m_engine.AddModule<InterfaceModule>();
        Object& common = Object::Make("common");
        common.Add<TimeDelta>();
        common.Add<FadeTransition>();
        Object& camera = Object::Make("camera");
        camera.SetTag("Dialog Camera");
        camera.Add<Camera>();
        camera.Add<GuiPageCamera>();
        Open();
        // Opening may start work in the background. Waiting for it and then running one second of
        // frames keeps both out of the measurements.
        Workers::Get().Wait();
        for (int i = 0; i < 60; ++i) Frame();
    }
    // Runs before the members are destroyed, so the resources are reset while the temporary folder
    // object still exists.
    ~Pages() { Resources::Reset(); }

    void Frame() {
        m_engine.RunFrame(1.0 / 60);
        benchmark::DoNotOptimize(&m_painter.Paint());
    }
    // Opens the page and runs frames until it first appears on the screen.
    void Open() {
        DialogSystem::Instance()->ShowPage(DialogPageIdentifier::tickets);
        for (int i = 0; i < 3; ++i) Frame();
    }
    // Closing is not finished when the call returns, so frames are run until the dialog stack is
    // empty.
    void Close() {
        DialogSystem::Instance()->CloseAllPages();
        while (!DialogSystem::Instance()->Empty()) Frame();
    }

private:
    // Declared first, so it is ready before the engine is created and outlives both the engine and
    // the painter.
    const TestFolder m_folder;
    Engine m_engine;
    CanvasPainter m_painter;
};

void IdlePage(benchmark::State& state) {
    Pages pages;
    for (auto _ : state) pages.Frame();
}
BENCHMARK(IdlePage)->Unit(benchmark::kMicrosecond);

// The constructor leaves the page open, so each iteration first closes it with the clock stopped
// and then times only the opening.
void TimeToOpenPage(benchmark::State& state) {
    Pages pages;
    for (auto _ : state) {
        state.PauseTiming();
        pages.Close();
        state.ResumeTiming();
        pages.Open();
    }
}
BENCHMARK(TimeToOpenPage)->Unit(benchmark::kMillisecond);

// The game's real landing page, where everything is animated.
void IdleLandingPage(benchmark::State& state) {
    GameHost::AddDataFolders();
    Engine engine;
    CanvasPainter painter;
    engine.AddModule<InterfaceModule>();
    Object::Make("common").Add<TimeDelta>();
    Scenes::Load("s_gui");
    // Has to come before OpenPages, which opens the default page.
    GuiInitializer::OverrideDefaultPage(MenuPageIdentifier::landing);
    GuiInitializer::OpenPages();
    const auto frame = [&] {
        engine.RunFrame(1.0 / 60);
        benchmark::DoNotOptimize(&painter.Paint());
    };
    // One second of frames and the wait for the workers lie outside the timed loop, so it measures
    // the page once it is running.
    for (int i = 0; i < 60; ++i) frame();
    Workers::Get().Wait();
    for (auto _ : state) frame();
    Resources::Reset();
}
BENCHMARK(IdleLandingPage)->Unit(benchmark::kMicrosecond);

// Finds the longest frame, which is the one that creates the new page.
class TimedGame : public GameDriver {
public:
    // The members already exist when this body runs, so frames run from here reach the override
    // below and can use the painter.
    TimedGame() {
        Start();
        Go("start");
    }
    // Adds painting to the driver's frame and keeps the longest time seen since Go last cleared
    // it.
    void RunFrame() override {
        const auto start = std::chrono::steady_clock::now();
        GameDriver::RunFrame();
        benchmark::DoNotOptimize(&m_painter.Paint());
        const std::chrono::duration<double> time = std::chrono::steady_clock::now() - start;
        m_longest = std::max(m_longest, time.count());
    }
    // Clears the maximum, taps the button and waits for the pages, so the result is the longest
    // single frame of this one change in seconds, not the time of the whole transition.
    double Go(std::string_view button) {
        m_longest = 0;
        Tap(button);
        WaitForPages();
        return m_longest;
    }

private:
    double m_longest = 0;
    CanvasPainter m_painter;
};

// Only the way to the page is reported. The way back is needed to restore the start for the next
// iteration, and with manual time it does not count.
void OpenTeamBuilder(benchmark::State& state) {
    TimedGame game;
    for (auto _ : state) {
        state.SetIterationTime(game.Go("centre"));
        game.Go("back");
    }
}
BENCHMARK(OpenTeamBuilder)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(50);

// The mirror image of OpenTeamBuilder: the same round trip, but the time reported is that of the
// way back.
void ReturnToLandingPage(benchmark::State& state) {
    TimedGame game;
    for (auto _ : state) {
        game.Go("centre");
        state.SetIterationTime(game.Go("back"));
    }
}
BENCHMARK(ReturnToLandingPage)->UseManualTime()->Unit(benchmark::kMillisecond)->Iterations(50);

void FrameOfTeamBuilder(benchmark::State& state) {
    TimedGame game;
    game.SetFullTeam();
    game.Go("centre");
    // Lets the page run on after opening, so that the loop below measures its ordinary frames.
    game.RunFor(2);
    for (auto _ : state) game.RunFrame();
}
BENCHMARK(FrameOfTeamBuilder)->Unit(benchmark::kMicrosecond);

} // namespace
