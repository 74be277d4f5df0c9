#pragma once

#include "core/systems/MonoSingleton.h"
#include "ui/pages/PageIdentifiersFwd.h"

namespace platform {
class PointerSystem;
}

namespace Zephrun {

// Starts the interface: loads the permanent pages, then opens the first page of each kind.
class GuiInitializer : public MonoSingleton<GuiInitializer> {
    REFLECTED
public:
    // Called at start-up once the save is loaded. If the interface scene is not loaded yet, the pages open as
    // soon as it is.
    static void OpenPages();

    // Replaces the page that opens first; None is ignored. ResetToInitialMenuPage() also uses this menu page.
    static void OverrideDefaultPage(MenuPageIdentifier page);
    static void OverrideDefaultPage(DialogPageIdentifier page);
    static void OverrideDefaultPage(OverlayPageIdentifier page);
    static void ResetToInitialMenuPage();

    void FixPixelDragThreshold();

protected:
    void OnStart() override;

private:
    // Kept outside the component, because a deep link can name a page before the interface scene is loaded.
    struct LaunchState {
        MenuPageIdentifier InitialMenuPage{};
        DialogPageIdentifier InitialDialogPage{};
        OverlayPageIdentifier InitialOverlayPage{};
        bool CanOpen = false;
        bool IsOpen = false;
    };
    static LaunchState& GetLaunchState();

    void Start();
    Routine Open();

    MenuPageIdentifier m_defaultMenuPageIdentifier{};
    DialogPageIdentifier m_defaultDialogPageIdentifier{};
    OverlayPageIdentifier m_defaultOverlayPageIdentifier{};
    std::vector<MenuPageIdentifier> m_alwaysLoadedMenuPages;
    std::vector<DialogPageIdentifier> m_alwaysLoadedDialogs;
    std::vector<OverlayPageIdentifier> m_alwaysLoadedOverlays;
    float defaultPixelDragThreshold = 8; // pixels at defaultPixelDragDPI
    float defaultPixelDragDPI = 100;
    Ref<PointerSystem> m_eventSystem;
};

} // namespace Zephrun
