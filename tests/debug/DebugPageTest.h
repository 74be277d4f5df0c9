#pragma once

#include "platform/interface/Text.h"
#include "platform/objects/Scene.h"
#include "tests/debug/DebugMenuTest.h"

// Opens the debug menu like a developer, through the settings.
class DebugPageTest : public DebugMenuTest {
protected:
    void StartInDebugMenu() {
        Start();
        TapAndWait("start");
        OpenDebugMenu();
    }
    void OpenDebugMenu() { // from the landing page
        TapAndWait("settings");
        TapAndWait("debugMenu");
    }

    void OpenTab(std::string_view tab) {
        Tap(tab);
        RunFor(0.5);
    }
    // Scrolls down to the button if it is not visible.
    void Press(std::string_view button) {
        for (int swipe = 0; swipe < 12 && !IsVisible(button); ++swipe) {
            Swipe(Direction::Up);
            RunFor(0.5);
        }
        Tap(button);
        RunFrame();
    }
    // The text on a button, also if it is scrolled away.
    static std::string TextOn(std::string_view button) {
        for (const char* page : {"debug", "debug_abilities"}) {
            const platform::Object* root = platform::Scenes::FindObject(page);
            if (const platform::Object* found = root ? root->FindDescendant(button) : nullptr)
                return found->GetInSubtree<platform::Text>()->text;
        }
        return "no such button";
    }
};
