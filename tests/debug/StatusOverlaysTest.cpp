#include "tests/debug/DebugMenuTest.h"
#include "ui/stacks/MenuSystem.h"
#include "ui/stacks/OverlaySystem.h"

namespace {

using namespace Zephrun;

class StatusOverlays : public DebugMenuTest {
protected:
    StatusOverlays() { Start(); }
    void OpenRunTab() {
        MenuSystem::Instance()->MoveToPage(MenuPageIdentifier::debug);
        WaitForPages();
        Tap("run");
        RunFor(0.5);
    }
};

TEST_F(StatusOverlays, Look) {
    OpenRunTab();
    Photograph("build/debug_run.png");
    Tap("open");
    WaitForPages();
    OverlaySystem::Instance()->ShowPage(OverlayPageIdentifier::debug_status);
    RunFor(2);
    Photograph("build/debug_run_overlays.png");
    TapAndWait("popups");
    RunFor(1);
    Photograph("build/debug_popups.png");
    BackAndWait();
    BackAndWait();
    RunFor(1);
    Photograph("build/debug_landing.png");
    StartRun();
    RunFor(3);
    Photograph("build/debug_in_run.png");
}

} // namespace
