#pragma once

#include "ui/pages/DialogPage.h"
#include "ui/stacks/PageStackSystem.h"

namespace Zephrun {

// The stack of dialogs, drawn above the menus. It is also the queue of dialogs that wait to be shown.
class DialogSystem : public PageStackSystem {
public:
    static DialogSystem* Instance();

    DialogPage* CurrentPage() const { return static_cast<DialogPage*>(PageStackSystem::CurrentPage()); }

    // Shows the dialog now. The current dialog reopens afterwards.
    void ShowPage(DialogPageIdentifier page, const Value& data = {}, OnPageLoaded callback = {}) {
        AddPage(page, data, std::move(callback), false);
    }
    // Shows the dialog when the current one closes.
    void EnqueuePageAfterCurrent(DialogPageIdentifier page, const Value& data = {},
                                 OnPageLoaded callback = {}) {
        AddPageBeforeCurrent(page, data, std::move(callback));
    }
    // Shows the dialog after all dialogs now on the stack have closed.
    void EnqueuePage(DialogPageIdentifier page, const Value& data = {}, OnPageLoaded callback = {}) {
        AddPageAtBase(page, data, std::move(callback));
    }

    void CloseCurrentPage() { CloseCurrent(true); }
    // Also true while another dialog covers it.
    bool IsPageOpen(DialogPageIdentifier page) const { return IsPageInStack(page); }
};

} // namespace Zephrun
