#pragma once

#include "platform/objects/Scene.h"
#include "ui/pages/PageIdentifiers.h"

namespace Zephrun {

// Pages to their scenes. Who wants the page itself asks the GuiPageRegistry.
class GuiPageLoader {
public:
    // False when there is no such scene; otherwise it comes in the next frame.
    static bool LoadSceneFromValue(PageId page, Scenes::WhenThere whenThere);
    // Unless the page is permanent.
    static void UnloadSceneFromValue(PageId page);
    // Whether somebody has made it. Developers are told when not; for players nothing happens.
    static bool Exists(PageId page);
    // Empty for no page.
    static std::string_view GetSceneFromID(PageId page);

    // Closing the page only hides it from now on.
    static void LoadPermanently(PageId page);
    static bool IsPermanentScene(PageId page);
};

} // namespace Zephrun
