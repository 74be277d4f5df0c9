#pragma once

#include "ui/pages/MenuPage.h"
#include "ui/stacks/PageStackSystem.h"

namespace Zephrun {

// The stack of menu pages. It raises a bus event whenever a page opens or closes.
class MenuSystem : public PageStackSystem {
public:
    static MenuSystem* Instance();

    MenuPage* CurrentPage() const { return static_cast<MenuPage*>(PageStackSystem::CurrentPage()); }

    // Opens a page on top of the current one, or in its place.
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
    // Goes back one page if the current page allows it. If there is no previous page, replaces the current
    // page with the default page, or opens the settings if that is None.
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
