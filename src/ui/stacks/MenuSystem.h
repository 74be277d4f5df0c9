#pragma once

#include "ui/pages/MenuPage.h"
#include "ui/stacks/PageStackSystem.h"

namespace Zephrun {

// The menu pages. Tells the bus what they do.
class MenuSystem : public PageStackSystem {
public:
    static MenuSystem* Instance();

    MenuPage* CurrentPage() const { return static_cast<MenuPage*>(PageStackSystem::CurrentPage()); }

    // Over the current page, or in its place.
    void MoveToPage(MenuPageIdentifier page, bool replaceCurrent, OnPageLoaded callback = {}) {
        AddPage(page, {}, std::move(callback), replaceCurrent);
    }
    void MoveToPage(MenuPageIdentifier page, OnPageLoaded callback = {}) {
        MoveToPage(page, false, std::move(callback));
    }
    void MoveToPageWithData(MenuPageIdentifier page, bool replaceCurrent, const Value& data,
                            OnPageLoaded callback = {}) {
        AddPage(page, data, std::move(callback), replaceCurrent);
    }
    // To the page before, if the current one lets the player go; without one to the default page, which takes
    // the current one's place, or else to the settings.
    void LeaveCurrentPage(MenuPageIdentifier defaultPage);

protected:
    void OnPageOpening() override;
    void OnPageOpened() override;
    void OnPageClosing() override;
    void OnPageClosed() override;
    void OnNoLongerEmpty() override;
    void OnEmpty() override;
};

} // namespace Zephrun
