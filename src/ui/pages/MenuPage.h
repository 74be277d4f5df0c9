#pragma once

#include "ui/pages/GuiPage.h"

namespace Zephrun {

// A full-screen page. Only MenuSystem shows and hides it.
class MenuPage : public GuiPage {
    REFLECTED
public:
    // What the bar at the top shows during the page; see MenuBarController.
    enum class MenuBar : int32_t {
        None,
        Full, // the balances, the player's level and the inbox
        WithoutInbox,
        Tickets, // the event tickets in place of the level and the inbox
        Results  // only the premium rings
    };

    MenuPage();

    MenuBar ShownMenuBar() const { return m_menuBar; }
    // Where the back button leads if the page was opened without a previous page.
    MenuPageIdentifier ParentPage() const { return m_parentPage; }

    void Show(const Value& parameters) override;
    void ShowComplete() override;
    void Hide() override;
    // Returns to the previous page, or closes the menus if there is none.
    void Close() override;
    // Stores what the player has changed on the page and the profile does not have yet. A page that keeps
    // changes until it hides overrides this. It is also called before another device's profile is loaded.
    virtual void StoreChanges() {}
    // An open dialog blocks the page.
    bool AllowsInput() const override;
    // Lock and unlock the page as a dialog would, for callers that show something else above it.
    void DialogSystemOpenedHandler() { SetInteractable(false); }
    void DialogSystemClosedHandler() { SetInteractable(true); }

protected:
    void OnSuspend(bool suspended) override;
    void OnQuitting() override;
    GuiPageTransition* GetTransition() const override;
    std::string_view CameraTagForCanvas() const override;

private:
    bool m_fadeTransition = true; // whether hiding the page starts the white flash
    MenuBar m_menuBar = MenuBar::None;
    MenuPageIdentifier m_parentPage;
};

} // namespace Zephrun
