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
    // How long the shade behind the dialogs takes to appear if this dialog is the first one, in seconds.
    float ShadeDuration() const { return m_shadeDuration; }

protected:
    GuiPageTransition* GetTransition() const override;
    std::string_view CameraTagForCanvas() const override;

private:
    float m_shadeDuration = 0.2f;
};

} // namespace Zephrun
