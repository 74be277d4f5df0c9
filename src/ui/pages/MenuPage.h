#pragma once

#include "ui/pages/GuiPage.h"

namespace Zephrun {

// A full-screen page. Only MenuSystem shows and hides it.
class MenuPage : public GuiPage {
    REFLECTED
public:
    void Show(const Value& parameters) override;
    void ShowComplete() override;
    void Hide() override;
    // Returns to the previous page, or closes the menus if there is none.
    void Close() override;

protected:
    GuiPageTransition* GetTransition() const override;
    std::string_view CameraTagForCanvas() const override;

private:
    void DialogSystemOpenedHandler() { SetInteractable(false); }
    void DialogSystemClosedHandler() { SetInteractable(true); }

    bool m_fadeTransition = true; // whether hiding the page starts the white flash
};

} // namespace Zephrun
