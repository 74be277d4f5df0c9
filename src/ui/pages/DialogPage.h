#pragma once

#include "ui/pages/GuiPage.h"

namespace Zephrun {

// Modal, above the menus. Shown and hidden by the DialogSystem alone. The back key is never polled: it
// presses the dialog's first button with "close" or "cancel" in its name.
class DialogPage : public GuiPage {
    REFLECTED
public:
    // Closes the top dialog, whichever one calls it.
    void Close() override;

protected:
    GuiPageTransition* GetTransition() const override;
    std::string_view CameraTagForCanvas() const override;
};

} // namespace Zephrun
