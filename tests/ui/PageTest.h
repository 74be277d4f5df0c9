#pragma once

#include "tests/ui/LayoutTest.h"
#include "ui/loading/GuiPageRegistry.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/stacks/MenuSystem.h"
#include "ui/stacks/OverlaySystem.h"
#include "ui/transitions/FadeTransition.h"

// The page systems over layout files that the test writes itself.
class PageTest : public LayoutTest {
protected:
    PageTest() { platform::Object::Make("fade").Add<Zephrun::FadeTransition>(); }

    // Long enough for every fade.
    void Settle() { RunFrames(40, 0.05); }
};
