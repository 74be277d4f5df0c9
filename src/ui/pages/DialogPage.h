#pragma once

#include "ui/pages/GuiPage.h"

namespace Zephrun {

// A modal page above the menus. Only DialogSystem shows and hides it. A dialog does not poll the back key:
// the key presses its first button with "close" or "cancel" in the name.
class DialogPage : public GuiPage {
    REFLECTED
public:
    // Closes the top dialog, even if that is not this one.
    void Close() override;

protected:
    GuiPageTransition* GetTransition() const override;
    std::string_view CameraTagForCanvas() const override;
};

} // namespace Zephrun
