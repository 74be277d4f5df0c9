/*
 * Maps each kind of page to a scene-name prefix, and adds or strips that prefix to turn an
 * identifier into a scene name and back.
 */
#include "ui/loading/GuiList.h"

#include "ui/pages/DialogPage.h"
#include "ui/pages/MenuPage.h"

namespace Zephrun {
namespace {

// Indexed by the numeric value of PageType, so the order here must match that enum.
constexpr std::array<std::string_view, 3> prefixes{"s_menu_", "s_dialog_", "s_overlay_"};

} // namespace

PageType GuiList::GetPageType(const GuiPage& page) {
    if (page.Class().IsA(MenuPage::s_class)) return PageType::Menu;
    return page.Class().IsA(DialogPage::s_class) ? PageType::Dialog : PageType::Overlay;
}

std::string GuiList::IdentifierToSceneName(std::string_view identifier, PageType type) {
    return std::string(prefixes[static_cast<std::size_t>(type)]).append(identifier);
}

std::string GuiList::SceneNameToIdentifier(std::string_view sceneName, PageType type) {
    const std::string_view prefix = prefixes[static_cast<std::size_t>(type)];
    // For example, "s_menu_landing" gives "landing" as a Menu and an empty string as a Dialog.
    return sceneName.starts_with(prefix) ? std::string(sceneName.substr(prefix.size())) : std::string();
}

} // namespace Zephrun
