#pragma once

#include "ui/pages/PageIdentifiers.h"

#include <string>

namespace Zephrun {

class GuiPage;

enum class PageType : int32_t { Menu = 0, Dialog = 1, Overlay = 2 };

// How a page's name, its value and its scene hang together.
class GuiList {
public:
    static constexpr PageId IdentifierToCRC(std::string_view identifier) {
        return PageId(PQCRC32::GenerateInt(identifier));
    }
    static PageType GetPageType(const GuiPage& page);
    // "landing" and Menu: "s_menu_landing".
    static std::string IdentifierToSceneName(std::string_view identifier, PageType type);
    // Empty for a scene that holds no page of this kind.
    static std::string SceneNameToIdentifier(std::string_view sceneName, PageType type);
};

} // namespace Zephrun
