#pragma once

#include "platform/input/Input.h"
#include "platform/interface/Text.h"
#include "platform/objects/Scene.h"
#include "platform/window/Screen.h"
#include "shell/PQBuildConfiguration.h"
#include "tests/GameTest.h"

// Makes the games that start while this exists those of the developers' program.
class DevelopmentBuild {
protected:
    using Configuration = Zephrun::PQBuildConfiguration;
    DevelopmentBuild() { Configuration::SetCurrent(Configuration::Build::Development); }
    ~DevelopmentBuild() { Configuration::SetCurrent(Configuration::Build::Distribution); }
};

// Plays the developers' program, and opens its debug menu like a developer, through the settings.
class DebugMenuTest : private DevelopmentBuild, public GameTest {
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
        for (int turn = 0; turn < 60 && !IsVisible(button); ++turn) {
            platform::Input::TurnWheel({platform::Screen::Size() / 2, {0, -1}});
            RunFrame();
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
