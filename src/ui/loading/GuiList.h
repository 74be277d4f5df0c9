#pragma once

#include "core/text/PQCRC32.h"
#include "ui/pages/PageIdentifiersFwd.h"

#include <string>

namespace Zephrun {

class GuiPage;

enum class PageType : int32_t { Menu = 0, Dialog = 1, Overlay = 2 };

// Converts between a page's name, its id and the name of its scene.
class GuiList {
public:
    static constexpr PageId IdentifierToCRC(std::string_view identifier) {
        return PageId(PQCRC32::GenerateInt(identifier));
    }
    static PageType GetPageType(const GuiPage& page);
    // For example, "landing" and Menu give "s_menu_landing".
    static std::string IdentifierToSceneName(std::string_view identifier, PageType type);
    // Returns an empty string if the scene name does not have this kind's prefix.
    static std::string SceneNameToIdentifier(std::string_view sceneName, PageType type);
};

} // namespace Zephrun
