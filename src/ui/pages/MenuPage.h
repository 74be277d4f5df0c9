#pragma once

#include "ui/pages/GuiPage.h"

namespace Zephrun {

// Fills the screen. Shown and hidden by the MenuSystem alone.
class MenuPage : public GuiPage {
    REFLECTED
public:
    void Show(const Value& parameters) override;
    void ShowComplete() override;
    void Hide() override;
    // Back to the page before it, if there is one.
    void Close() override;

protected:
    GuiPageTransition* GetTransition() const override;
    std::string_view CameraTagForCanvas() const override;

private:
    void DialogSystemOpenedHandler() { SetInteractable(false); }
    void DialogSystemClosedHandler() { SetInteractable(true); }

    bool m_fadeTransition = true; // hiding it sets the bloom off
};

} // namespace Zephrun
