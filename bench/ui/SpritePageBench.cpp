// The companion inventory: opening it and scrolling through it.
#include "bench/ui/PageGame.h"

#include "profile/PlayerStateWriter.h"
#include "profile/SpriteInventory.h"
#include "ui/pages/PageIdentifiers.h"

#include <chrono>

namespace {

using namespace Zephrun;

class FullInventory : public PageGame {
public:
    explicit FullInventory(int places = 100) {
        PlayerStateWriter writer("Filling the inventory");
        SpriteInventory::UnlockSlots(places - SpriteInventory::NumUnlockedSlots(), writer);
        while (SpriteInventory::GetNumSprites() < places)
            SpriteInventory::Add(SpriteInventory::CreateRandomSpriteInstance(), writer);
        writer.Dispose();
    }

    double TimeFrame() {
        const auto start = std::chrono::steady_clock::now();
        Frame();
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

// The arguments are the distance per frame and the number of companions.
void FrameOfFullInventory(benchmark::State& state) {
    FullInventory game(static_cast<int>(state.range(1)));
    game.OpenPage(MenuPageIdentifier::sprite_select);
    game.MeasureScrolling(state, "shelves");
}
BENCHMARK(FrameOfFullInventory)->ArgsProduct({{0, 20}, {100, 1200}})->Unit(benchmark::kMicrosecond);

} // namespace
