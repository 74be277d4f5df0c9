/*
 * Brings up the interface once two things have happened in either order: OpenPages() was called
 * and this component has started. Both lead to Start(), and the one that comes second launches the
 * Open() routine. The flags and the first pages live in a state held by the engine, which the
 * static methods can use without an instance.
 */
#include "ui/scene/GuiInitializer.h"

#include "platform/interface/PointerSystem.h"
#include "platform/objects/Engine.h"
#include "platform/window/Screen.h"
#include "shell/boot/BootFlow.h"
#include "ui/loading/GuiPageLoader.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/stacks/MenuSystem.h"
#include "ui/stacks/OverlaySystem.h"

#include <cmath>

namespace Zephrun {

DESCRIBE(GuiInitializer, MonoSingleton<GuiInitializer>, ResetToInitialMenuPage, m_defaultMenuPageIdentifier,
         m_defaultDialogPageIdentifier, m_defaultOverlayPageIdentifier, m_alwaysLoadedMenuPages,
         m_alwaysLoadedDialogs, m_alwaysLoadedOverlays, defaultPixelDragThreshold, defaultPixelDragDPI,
         m_eventSystem)

GuiInitializer::LaunchState& GuiInitializer::GetLaunchState() { return Engine::State<LaunchState>(); }

void GuiInitializer::OpenPages() {
    GetLaunchState().CanOpen = true;
    if (GuiInitializer* initializer = Instance()) initializer->Start();
}

void GuiInitializer::OnStart() {
    MonoSingleton::OnStart();
    Start();
}

void GuiInitializer::Start() {
    FixPixelDragThreshold();
    // If the component starts first, CanOpen is still false and only the drag threshold is set.
    // IsOpen keeps a later call from opening the pages again.
    if (GetLaunchState().CanOpen && !GetLaunchState().IsOpen) StartRoutine(Open());
}

// Scales the drag threshold with the screen's pixel density.
void GuiInitializer::FixPixelDragThreshold() {
    // With the default values, a screen of 320 dots per inch gives 320 / 100 * 8 = 25.6, rounded
    // to 26 pixels.
    const float threshold = Screen::DotsPerInch() / defaultPixelDragDPI * defaultPixelDragThreshold;
    if (m_eventSystem) m_eventSystem->dragThreshold = static_cast<int>(std::nearbyint(threshold));
}

Routine GuiInitializer::Open() {
    LaunchState& launch = GetLaunchState();
    // Set before the routine first waits, so that a Start() during that frame does not launch a
    // second one.
    launch.IsOpen = true;
    for (const MenuPageIdentifier page : m_alwaysLoadedMenuPages) GuiPageLoader::LoadPermanently(page);
    for (const DialogPageIdentifier page : m_alwaysLoadedDialogs) GuiPageLoader::LoadPermanently(page);
    for (const OverlayPageIdentifier page : m_alwaysLoadedOverlays) GuiPageLoader::LoadPermanently(page);

    // A default only fills a page that no override has named. It is written back to the state, so
    // ResetToInitialMenuPage() later returns to the same menu page. If the default is None as
    // well, nothing of that kind opens.
    if (!PageId(launch.InitialMenuPage)) launch.InitialMenuPage = m_defaultMenuPageIdentifier;
    if (!PageId(launch.InitialDialogPage)) launch.InitialDialogPage = m_defaultDialogPageIdentifier;
    if (!PageId(launch.InitialOverlayPage)) launch.InitialOverlayPage = m_defaultOverlayPageIdentifier;
    if (PageId(launch.InitialMenuPage)) MenuSystem::Instance()->MoveToPage(launch.InitialMenuPage);
    if (PageId(launch.InitialDialogPage)) DialogSystem::Instance()->ShowPage(launch.InitialDialogPage);
    if (PageId(launch.InitialOverlayPage)) OverlaySystem::Instance()->ShowPage(launch.InitialOverlayPage);

    // The boot canvas stays for one more frame after the pages are requested.
    co_await NextFrame();
    BootFlow::HideCanvas();
}

void GuiInitializer::OverrideDefaultPage(MenuPageIdentifier page) {
    // This only stores the page. After Open() has read it, a new menu page is used at the next
    // ResetToInitialMenuPage().
    if (PageId(page)) GetLaunchState().InitialMenuPage = page;
}
void GuiInitializer::OverrideDefaultPage(DialogPageIdentifier page) {
    if (PageId(page)) GetLaunchState().InitialDialogPage = page;
}
void GuiInitializer::OverrideDefaultPage(OverlayPageIdentifier page) {
    if (PageId(page)) GetLaunchState().InitialOverlayPage = page;
}

void GuiInitializer::ResetToInitialMenuPage() {
    if (PageId(GetLaunchState().InitialMenuPage))
        MenuSystem::Instance()->MoveToPage(GetLaunchState().InitialMenuPage);
}

} // namespace Zephrun
