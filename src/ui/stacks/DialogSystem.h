#pragma once

#include "ui/pages/DialogPage.h"
#include "ui/stacks/PageStackSystem.h"

namespace Zephrun {

// The dialogs, above the menus, and the queue of those that wait for their turn.
class DialogSystem : public PageStackSystem {
public:
    static DialogSystem* Instance();

    DialogPage* CurrentPage() const { return static_cast<DialogPage*>(PageStackSystem::CurrentPage()); }

    // Now, over the current dialog, which comes back afterwards.
    void ShowPage(DialogPageIdentifier page, const Value& data = {}, OnPageLoaded callback = {}) {
        AddPage(page, data, std::move(callback), false);
    }
    // When the current dialog closes.
    void EnqueuePageAfterCurrent(DialogPageIdentifier page, const Value& data = {},
                                 OnPageLoaded callback = {}) {
        AddPageBeforeCurrent(page, data, std::move(callback));
    }
    // When every dialog that is there now has closed.
    void EnqueuePage(DialogPageIdentifier page, const Value& data = {}, OnPageLoaded callback = {}) {
        AddPageAtBase(page, data, std::move(callback));
    }

    void CloseCurrentPage() { CloseCurrent(true); }
    // Also while others cover it.
    bool IsPageOpen(DialogPageIdentifier page) const { return IsPageInStack(page); }
};

} // namespace Zephrun
