// The companion inventory with 100 sprites: opening it and scrolling through it. Nothing is drawn.
#include "platform/interface/CanvasPainter.h"
#include "platform/interface/ScrollView.h"
#include "profile/PlayerStateWriter.h"
#include "profile/SpriteInventory.h"
#include "tests/AllocationCount.h"
#include "tests/GameDriver.h"
#include "ui/stacks/MenuSystem.h"

#include <benchmark/benchmark.h>

#include <chrono>

namespace {

using namespace Zephrun;

class FullInventory : public GameDriver {
public:
    FullInventory() {
        Start();
        Tap("start");
        WaitForPages();
        constexpr int places = 100;
        PlayerStateWriter writer("Filling the inventory");
        SpriteInventory::UnlockSlots(places - SpriteInventory::NumUnlockedSlots(), writer);
        while (SpriteInventory::GetNumSprites() < places)
            SpriteInventory::Add(SpriteInventory::CreateRandomSpriteInstance(), writer);
        writer.Dispose();
    }

    double TimeFrame() {
        const auto start = std::chrono::steady_clock::now();
        RunFrame();
        benchmark::DoNotOptimize(&m_painter.Paint());
        return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
    }
    // Returns the time of the longest frame.
    double GoTo(MenuPageIdentifier page) {
        MenuSystem& menus = *MenuSystem::Instance();
        menus.MoveToPage(page);
        double longest = 0;
        while (menus.CurrentPageID() != page || menus.IsTransitioning())
            longest = std::max(longest, TimeFrame());
        return longest;
    }

private:
    platform::CanvasPainter m_painter;
};

// The longest frame while the page opens.
void OpenFullInventory(benchmark::State& state) {
    FullInventory game;
    game.GoTo(MenuPageIdentifier::sprite_select); // rasterises the pictures
    for (auto _ : state) {
        game.GoTo(MenuPageIdentifier::landing);
        state.SetIterationTime(game.GoTo(MenuPageIdentifier::sprite_select));
    }
}
BENCHMARK(OpenFullInventory)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(30);

// The argument is the distance per frame in units; at 0 the page is idle.
void FrameOfFullInventory(benchmark::State& state) {
    FullInventory game;
    game.GoTo(MenuPageIdentifier::sprite_select);
    auto& view = *Scenes::FindObject("shelves")->Get<platform::ScrollView>();
    const double distance = static_cast<double>(state.range(0)) / view.Range().y;
    double position = 0;
    const auto frame = [&] {
        position += distance;
        view.SetPosition({0, std::abs(1 - std::fmod(position, 2))});
        game.TimeFrame();
    };
    for (int i = 0; i < 600; ++i) frame();
    int allocations = 0;
    for (auto _ : state) {
        const AllocationCount count;
        frame();
        allocations += count.SinceStart();
    }
    state.counters["allocations"] = benchmark::Counter(allocations, benchmark::Counter::kAvgIterations);
}
BENCHMARK(FrameOfFullInventory)->Arg(0)->Arg(20)->Unit(benchmark::kMicrosecond);

} // namespace
