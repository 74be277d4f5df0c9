#pragma once

#include "core/systems/MonoSingleton.h"
#include "ui/pages/PageIdentifiers.h"

namespace platform {
class PointerSystem;
}

namespace Zephrun {

// Brings the interface up: the pages that are always there, then the first one of each kind.
class GuiInitializer : public MonoSingleton<GuiInitializer> {
    REFLECTED
public:
    // From the start-up, once the save is loaded. Without an interface yet, the pages open as soon as it is
    // there.
    static void OpenPages();

    // What opens first instead; None changes nothing. Later on, where ResetToInitialMenuPage() leads.
    static void OverrideDefaultPage(MenuPageIdentifier page);
    static void OverrideDefaultPage(DialogPageIdentifier page);
    static void OverrideDefaultPage(OverlayPageIdentifier page);
    static void ResetToInitialMenuPage();

    void FixPixelDragThreshold();

protected:
    void OnStart() override;

private:
    // Of the whole program: a link may name a page before there is an interface.
    struct Launch {
        MenuPageIdentifier InitialMenuPage{};
        DialogPageIdentifier InitialDialogPage{};
        OverlayPageIdentifier InitialOverlayPage{};
        bool CanOpen = false;
        bool IsOpen = false;
    };
    static Launch& TheLaunch();

    void Start();
    Routine Open();

    MenuPageIdentifier m_defaultMenuPageIdentifier{};
    DialogPageIdentifier m_defaultDialogPageIdentifier{};
    OverlayPageIdentifier m_defaultOverlayPageIdentifier{};
    std::vector<MenuPageIdentifier> m_alwaysLoadedMenuPages;
    std::vector<DialogPageIdentifier> m_alwaysLoadedDialogs;
    std::vector<OverlayPageIdentifier> m_alwaysLoadedOverlays;
    float defaultPixelDragThreshold = 8; // at the density below
    float defaultPixelDragDPI = 100;
    Ref<PointerSystem> m_eventSystem;
};

} // namespace Zephrun
