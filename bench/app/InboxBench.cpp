// The inbox page with 20 letters. Nothing is drawn.
#include "platform/interface/CanvasPainter.h"
#include "platform/interface/ScrollView.h"
#include "profile/inbox/InboxManager.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "tests/AllocationCount.h"
#include "tests/GameDriver.h"
#include "ui/stacks/MenuSystem.h"

#include <benchmark/benchmark.h>

namespace {

using namespace Zephrun;

// The argument is the distance per frame in units; at 0 the page is idle.
void FrameOfFullInbox(benchmark::State& state) {
    GameDriver game;
    game.Start();
    game.Tap("start");
    game.WaitForPages();
    // Even numbers get GoldRing and odd ones GoldBox, ten letters of each, so both kinds of reward
    // are on the page. They are added before the page opens.
    for (int item = 0; item < 20; ++item) {
        InboxManager::AddItem(LanguageStringIdentifier::INBOX_DEFAULT_TITLE,
                              LanguageStringIdentifier::INBOX_DEFAULT_MESSAGE,
                              item % 2 ? "GoldBox" : "GoldRing", 1);
    }
    MenuSystem::Instance()->MoveToPage(MenuPageIdentifier::inbox);
    game.WaitForPages();

    platform::CanvasPainter painter;
    auto& view = *Scenes::FindObject("mail")->Get<platform::ScrollView>();
    // Turns units into a share of the scroll range, since positions run from 0 to 1: 20 units in a
    // range of 2,000 are 0.01 per frame.
    const double distance = static_cast<double>(state.range(0)) / view.Range().y;
    double position = 0;
    const auto frame = [&] {
        position += distance;
        // Moves back and forth without a jump: positions 0, 0.5, 1, 1.5 and 2 give 1, 0.5, 0, 0.5
        // and 1.
        view.SetPosition({0, std::abs(1 - std::fmod(position, 2))});
        game.RunFrame();
        benchmark::DoNotOptimize(&painter.Paint());
    };
    // Unmeasured frames first, so that work done only when a letter is first shown does not count.
    for (int i = 0; i < 600; ++i) frame();
    int allocations = 0;
    for (auto _ : state) {
        const AllocationCount count;
        frame();
        allocations += count.SinceStart();
    }
    // The sum over all iterations is divided by their number, which gives allocations per frame.
    state.counters["allocations"] = benchmark::Counter(allocations, benchmark::Counter::kAvgIterations);
}
BENCHMARK(FrameOfFullInbox)->Arg(0)->Arg(20)->Unit(benchmark::kMicrosecond);

} // namespace
