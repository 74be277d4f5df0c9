#pragma once

#include "platform/interface/CanvasPainter.h"
#include "platform/interface/ScrollView.h"
#include "tests/AllocationCount.h"
#include "tests/GameDriver.h"
#include "ui/stacks/MenuSystem.h"

#include <benchmark/benchmark.h>

#include <cmath>

// The game on a menu page, for measuring the page's frames. Nothing is drawn.
class PageGame : public GameDriver {
public:
    // Opens the landing page.
    PageGame() {
        Start();
        TapAndWait("start");
    }

    void OpenPage(Zephrun::MenuPageIdentifier page) {
        Zephrun::MenuSystem::Instance()->MoveToPage(page);
        WaitForPages();
    }

    void Frame() {
        RunFrame();
        benchmark::DoNotOptimize(&m_painter.Paint());
    }

    // Also counts the allocations.
    static void Measure(benchmark::State& state, const std::function<void()>& frame) {
        int allocations = 0;
        for (auto _ : state) {
            const AllocationCount count;
            frame();
            allocations += count.SinceStart();
        }
        state.counters["allocations"] = benchmark::Counter(allocations, benchmark::Counter::kAvgIterations);
    }

    // Scrolls back and forth. The benchmark's argument is the distance per frame in units; at 0 the page is
    // idle.
    void MeasureScrolling(benchmark::State& state, std::string_view list) {
        auto& view = *platform::Scenes::FindObject(list)->Get<platform::ScrollView>();
        const double distance = static_cast<double>(state.range(0)) / view.Range().y;
        double position = view.Position().y;
        const auto frame = [&] {
            position += distance;
            if (distance > 0) view.SetPosition({0, std::abs(1 - std::fmod(position, 2))});
            Frame();
        };
        for (int i = 0; i < 1200; ++i) frame(); // until all rows have been visible
        Measure(state, frame);
    }

private:
    platform::CanvasPainter m_painter;
};
