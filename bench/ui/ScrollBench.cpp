// Measures scrolling through a grid of 100 cells, each as heavy as a companion's, with each way of culling.
// "allocations" counts those of one frame.
#include "app/GameHost.h"
#include "platform/data/Resources.h"
#include "platform/drawing/pictures/Workers.h"
#include "platform/interface/CanvasPainter.h"
#include "platform/interface/InterfaceModule.h"
#include "platform/interface/ScrollView.h"
#include "shell/time/TimeDelta.h"
#include "tests/AllocationCount.h"
#include "tests/TestFolder.h"

#include <benchmark/benchmark.h>

#include <filesystem>
#include <fstream>

namespace {

using namespace Zephrun;

class ScrollingGrid {
public:
    ScrollingGrid(const std::string& culler, const std::string& cellHelper) {
        std::string cells;
        for (int i = 0; i < 100; ++i) {
            const std::string number = std::to_string(i);
            cells += "<group rect='top 0 0 160 190'>" + cellHelper + R"(
                        <group rect="fill"><Canvas/>
                          <button rect="fill 4 4 4 4" sprite="interface/panel_plain">
                            <image rect="top 0 10 110 110" sprite="interface/well"/>
                            <image rect="top 0 16 98 98" sprite="sprites/penny_adult"/>
                            <image rect="topRight 4 4 44 44" sprite="interface/star"/>
                            <text rect="topRight 4 4 44 44" style="smallCallout" text=")" +
                     number + R"("/>
                            <image rect="bottom 0 12 130 34" sprite="interface/label"/>
                            <text rect="bottom 0 12 130 34" style="badge" text="等级)" +
                     number + R"("/>
                            <image rect="bottomLeft 4 50 30 30" sprite="icons/lightning"/>
                            <image rect="bottomRight 4 50 30 30" sprite="icons/gold_ring"/>
                          </button>
                        </group>
                      </group>)";
        }
        std::filesystem::create_directories(m_folder / "scenes");
        std::ofstream(m_folder / "scenes/grid.xml")
            << "<scene><object name='camera'><Camera isOrthographic='true' layers='0'/></object>"
            << "<canvas camera='camera'><scroll name='view' rect='center 0 0 680 900'>" << culler
            << "<grid rect='top 0 0 * 0'>" << cells << "</grid></scroll></canvas></scene>";
        GameHost::AddDataFolders();
        Resources::AddFolder(m_folder.Path());
        m_engine.AddModule<InterfaceModule>();
        Object::Make("time").Add<TimeDelta>();
        Scenes::Load("grid");
        Frame();
        m_view = Scenes::FindObject("view")->Get<ScrollView>();
        for (int i = 0; i < 2000; ++i) Scroll(); // through the whole list, so that every picture is ready
        Workers::Get().Wait();
    }
    ~ScrollingGrid() { Resources::Reset(); }

    // Moves by 12 units, as fast as a brisk swipe, and back from the ends.
    void Scroll() {
        const float step = 12 / m_view->Range().y;
        const float position = m_view->Position().y + (m_isRising ? step : -step);
        if (position <= 0 || position >= 1) m_isRising = !m_isRising;
        m_view->SetPosition({0, std::clamp(position, 0.0f, 1.0f)});
        Frame();
    }

private:
    void Frame() {
        m_engine.RunFrame(1.0 / 60);
        benchmark::DoNotOptimize(&m_painter.Paint());
    }

    const TestFolder m_folder;
    Engine m_engine;
    CanvasPainter m_painter;
    Ref<ScrollView> m_view;
    bool m_isRising = false;
};

void ScrollGrid(benchmark::State& state, const char* culler, const char* cellHelper) {
    ScrollingGrid grid(culler, cellHelper);
    const AllocationCount allocations;
    for (auto _ : state) grid.Scroll();
    state.counters["allocations"] =
        benchmark::Counter(allocations.SinceStart(), benchmark::Counter::kAvgIterations);
}
BENCHMARK_CAPTURE(ScrollGrid, WithoutCulling, "", "")->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(ScrollGrid, Objects, "<ScrollRectOptimiser/>", "")->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(ScrollGrid, Canvases, "<ScrollRectCanvasOptimiser/>", "")->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(ScrollGrid, Graphics, "<ScrollRectRendererOptimiser/>",
                  "<ScrollRectRendererOptimiserHelper/>")
    ->Unit(benchmark::kMicrosecond);

} // namespace
