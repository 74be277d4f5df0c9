#pragma once

#include "track/segments/TemplateSection.h"

namespace Zephrun {

// Lets a designer play the sections that are written or included in the loader's scene, in the order of their
// names, and again from the first. The first run starts without a touch, and the next one after each crash.
// It needs an EntryPoint in the Editor mode; data/scenes/editor.xml has both.
class EditorLoader : public Component {
    REFLECTED
public:
    // Searches the loaded scenes. Returns null in the normal game.
    static EditorLoader* Find();

    // Loads the game and track scenes, and gives the sections to the track builder.
    Routine LoadScene();

    bool m_forceBoss = false; // makes every run a boss run

private:
    void Event_PlayerStateLoadComplete(const PlayerState& state);
    void Event_InitialGameLoadComplete();
    void Event_EndRunning(PlayerStateWriter& writer, const std::string& reason);
    Routine RunAgain();

    bool m_falseEditor = false; // if set, the game scene is not loaded and the bend effect stays on
    std::string m_gameSceneName;
    // Laid this many times after the scene's main sections.
    Ref<TemplateSection> m_fillSection;
    int m_amountToFill = 0;
};

} // namespace Zephrun
