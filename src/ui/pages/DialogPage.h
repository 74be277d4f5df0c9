#pragma once

#include "ui/pages/GuiPage.h"

namespace Zephrun {

// Modal, above the menus. Shown and hidden by the DialogSystem alone.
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
