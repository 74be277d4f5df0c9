#pragma once

#include "platform/objects/Scene.h"
#include "ui/pages/PageIdentifiersFwd.h"

namespace Zephrun {

// Loads and unloads the scenes of pages. Use GuiPageRegistry to get the page itself.
class GuiPageLoader {
public:
    // Returns false if there is no such scene. Otherwise the scene is loaded in the next frame.
    static bool LoadSceneFromValue(PageId page, Scenes::LoadCallback onLoaded);
    // Does nothing for a permanent page.
    static void UnloadSceneFromValue(PageId page);
    // Whether the page has a layout file. If not, a development build logs a warning.
    static bool Exists(PageId page);
    // Returns an empty string for an unknown id.
    static std::string_view GetSceneFromID(PageId page);

    // Loads the page and keeps it loaded: closing it only hides it.
    static void LoadPermanently(PageId page);
    static bool IsPermanentScene(PageId page);
};

} // namespace Zephrun
