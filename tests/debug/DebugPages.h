#pragma once

#include "tests/debug/DebugMenuTest.h"
#include "ui/stacks/MenuSystem.h"

// The fixture for tests of the debug menu's tab "Run" and of the pages that it opens.
class DebugPagesTest : public DebugMenuTest {
protected:
    // Opens the menu as a developer does.
    void OpenRunTab() {
        using namespace Zephrun;
        MenuSystem::Instance()->MoveToPage(MenuPageIdentifier::settings);
        WaitForPages();
        TapAndWait("debugMenu");
        Tap("run");
        RunFor(0.3);
    }
    void OpenTriggers() {
        OpenRunTab();
        TapAndWait("popups");
        RunFor(0.3);
    }
};
