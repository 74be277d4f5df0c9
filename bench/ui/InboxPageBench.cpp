// The inbox page with 20 letters.
#include "bench/ui/PageGame.h"

#include "profile/inbox/InboxManager.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "ui/pages/PageIdentifiers.h"

namespace {

using namespace Zephrun;

// Fills the inbox with 20 items, alternating between two kinds of gift, before the page is opened,
// then leaves the timing to MeasureScrolling, which receives the benchmark's state with its
// argument of 0 or 20.
void FrameOfFullInbox(benchmark::State& state) {
    PageGame game;
    for (int item = 0; item < 20; ++item) {
        InboxManager::AddItem(LanguageStringIdentifier::INBOX_DEFAULT_TITLE,
                              LanguageStringIdentifier::INBOX_DEFAULT_MESSAGE,
                              item % 2 ? "GoldBox" : "GoldRing", 1);
    }
    game.OpenPage(MenuPageIdentifier::inbox);
    game.MeasureScrolling(state, "mail");
}
BENCHMARK(FrameOfFullInbox)->Arg(0)->Arg(20)->Unit(benchmark::kMicrosecond);

} // namespace
