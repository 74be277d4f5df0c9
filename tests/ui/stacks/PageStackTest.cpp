#include "tests/EventFixtures.h"
#include "tests/ui/PageTest.h"

#include "core/events/PQEventDispatch.h"
#include "platform/device/Device.h"
#include "platform/interface/CanvasGroup.h"
#include "platform/interface/InputField.h"
#include "platform/interface/Rectangle.h"
#include "platform/window/Screen.h"
#include "ui/backkey/AndroidBackButtonManager.h"
#include "ui/pages/OverlayBanner.h"
#include "ui/stacks/DialogSystemListener.h"

#include <map>

namespace {

using namespace Zephrun;

// Records how its page is shown.
class Probe : public Component {
    REFLECTED
public:
    void OnShow() { m_isShownWithoutData = true; }
    void OnShow(int data) { m_data = data; }
    bool m_isShownWithoutData = false;
    int m_data = 0;
};
DESCRIBE(Probe, Component, (OnShow), (OnShow, int))

// Records the menu system's bus events.
class MenuEventLog : public Component {
    REFLECTED
public:
    std::string m_events;

private:
    void Event_MenuSystemOpened() { m_events += "first, "; }
    void Event_MenuSystemPageOpening(MenuPage& page) { m_events += page.Identifier() + " opening, "; }
    void Event_MenuSystemPageOpened(MenuPage& page) { m_events += page.Identifier() + " opened, "; }
    void Event_MenuSystemPageClosing(MenuPage& page) { m_events += page.Identifier() + " closing, "; }
    void Event_MenuSystemPageClosed(MenuPage& page) { m_events += page.Identifier() + " closed, "; }
    void Event_MenuSystemClosed() { m_events += "last"; }
};
DESCRIBE(MenuEventLog, Component, Event_MenuSystemOpened, Event_MenuSystemPageOpening,
         Event_MenuSystemPageOpened, Event_MenuSystemPageClosing, Event_MenuSystemPageClosed,
         Event_MenuSystemClosed)

class PageStacks : public PageTest {
protected:
    static constexpr std::array dialogs{Dialog::revive, Dialog::rate_us, Dialog::tickets,
                                        Dialog::player_code};
    static constexpr std::array menus{Menu::landing, Menu::splash, Menu::settings, Menu::inbox};
    static constexpr std::array overlays{Overlay::info, Overlay::banner, Overlay::event_pop_up};

    PageStacks() {
        Object::Make("back key").Add<AndroidBackButtonManager>();
        const std::string content = "<object name='content'/>";
        for (const Dialog page : dialogs) WritePage(page, "", "<Probe/>" + content);
        WritePage(Dialog::general_information);
        WritePage(Dialog::network);
        for (const Menu page : menus) {
            const std::string atOnce = page == Menu::settings ? "m_immediatelyInteractable='true' " : "";
            WritePage(page, atOnce + "m_pageTransitionDelay='0.1'", content);
        }
        for (const Overlay page : overlays) {
            const std::string noFade = page == Overlay::banner ? "m_useFadeTransition='false' " : "";
            WritePage(page, noFade + "m_overlayTarget='Menu' m_pageTransitionDelay='0.1'", content);
        }
    }

    static MenuEventLog& LogMenuEvents() {
        auto& log = Object::Make("log").Add<MenuEventLog>();
        for (const BusEventInfo& event : std::initializer_list<BusEventInfo>{
                 EventNames::MenuSystemOpened, EventNames::MenuSystemPageOpening,
                 EventNames::MenuSystemPageOpened, EventNames::MenuSystemPageClosing,
                 EventNames::MenuSystemPageClosed, EventNames::MenuSystemClosed}) {
            PQEventDispatch::RegisterInterest(event, &log);
        }
        return log;
    }

    // The identifier of the page that is showing, or "" between two pages.
    std::string ShownDialog() const {
        const DialogPage* page = m_dialogs.CurrentPage();
        return page && page->IsShowing() ? page->Identifier() : "";
    }
    std::string ShownMenu() const {
        const MenuPage* page = m_menus.CurrentPage();
        return page && page->IsShowing() ? page->Identifier() : "";
    }
    bool IsInteractable(const GuiPage* page) const { return CanvasModifier::TakesInput(page->Owner()); }

    // Checks the settled state: both top pages are showing, only the topmost takes input, and no other page
    // is loaded.
    void ExpectSettled(const std::map<Overlay, bool>& wanted) {
        std::size_t pages = 0;
        const std::pair<const PageStackSystem*, const GuiPage*> stacks[] = {
            {&m_dialogs, m_dialogs.CurrentPage()}, {&m_menus, m_menus.CurrentPage()}};
        for (const auto& [stack, page] : stacks) {
            ASSERT_FALSE(stack->IsTransitioning());
            ASSERT_EQ(page ? page->Id() : PageId(), stack->CurrentPageID());
            if (!page) continue;
            ++pages;
            ASSERT_TRUE(page->IsShowing());
            ASSERT_EQ(page->PageCanvasGroup()->alpha, 1);
            ASSERT_EQ(IsInteractable(page), stack == &m_dialogs || m_dialogs.Empty());
        }
        for (const auto& [overlay, isWanted] : wanted) {
            const GuiPage* page = m_registry.GetGuiPageIfLoaded(overlay);
            ASSERT_EQ(m_overlays.IsOpen(overlay), isWanted);
            ASSERT_EQ(page && page->IsShowing(), isWanted);
            pages += isWanted || GuiPageLoader::IsPermanentScene(overlay);
        }
        ASSERT_EQ(Scenes::FindAll<GuiPage>(Object::Include::Inactive).size(), pages);
    }
};

TEST_F(PageStacks, DialogsOpenInTheRequestedOrder) {
    m_dialogs.ShowPage(Dialog::revive);
    Settle();
    m_dialogs.EnqueuePage(Dialog::rate_us);
    m_dialogs.EnqueuePageAfterCurrent(Dialog::tickets);
    m_dialogs.ShowPage(Dialog::player_code);
    for (const char* expected : {"player_code", "revive", "tickets", "rate_us", ""}) {
        Settle();
        EXPECT_EQ(ShownDialog(), expected);
        m_dialogs.CloseCurrentPage();
    }
    EXPECT_EQ(m_dialogs.CurrentState(), PageStackSystem::State::Empty);
}

TEST_F(PageStacks, ACoveredPageIsRecreatedWithItsOriginalData) {
    int loads = 0;
    m_dialogs.ShowPage(Dialog::revive, Value::Of(7), [&](GuiPage&) { ++loads; });
    Settle();
    const Ref<GuiPage> first = m_dialogs.CurrentPage();
    EXPECT_TRUE(first->Owner().Children()[0]->IsActive());
    m_dialogs.ShowPage(Dialog::tickets);
    Settle();
    m_dialogs.ShowPage(Dialog::revive, Value::Of(9)); // already on the stack
    Settle();
    EXPECT_EQ(ShownDialog(), "revive");
    EXPECT_FALSE(first);
    EXPECT_EQ(m_dialogs.CurrentPage()->Get<Probe>()->m_data, 7);
    EXPECT_EQ(loads, 2);
}

TEST_F(PageStacks, ACoveredPageWithTypedTextIsToldThatItShowsAgain) {
    WritePage(Dialog::player_code, "", "<Probe/><input><text/></input>");
    m_dialogs.ShowPage(Dialog::player_code);
    Settle();
    m_dialogs.CurrentPage()->Owner().GetInSubtree<InputField>()->SetValue("WREN");
    m_dialogs.ShowPage(Dialog::tickets);
    Settle();
    m_dialogs.CloseCurrentPage();
    Settle();
    EXPECT_EQ(m_dialogs.CurrentPage()->Owner().GetInSubtree<InputField>()->value(), "WREN");
    EXPECT_TRUE(m_dialogs.CurrentPage()->Get<Probe>()->m_isShownWithoutData);
}

TEST_F(PageStacks, AWaitingRequestReplacesThePageOnWhichItWasMade) {
    m_menus.MoveToPage(Menu::landing);
    Settle();
    m_menus.MoveToPage(Menu::inbox);
    while (m_menus.CurrentPageID() != Menu::inbox) RunFrames(1, 0.05);
    m_menus.MoveToPage(Menu::settings, true);
    Settle();
    EXPECT_EQ(ShownMenu(), "inbox");
    m_menus.MoveToPage(Menu::splash);
    for (const char* expected : {"splash", "settings", "landing"}) {
        Settle();
        EXPECT_EQ(ShownMenu(), expected);
        m_menus.MoveToPreviousPage();
    }
}

TEST_F(PageStacks, APageStackedTwiceIsCreatedTwice) {
    m_dialogs.ShowPage(Dialog::tickets, Value::Of(1));
    m_dialogs.EnqueuePageAfterCurrent(Dialog::tickets, Value::Of(2));
    Settle();
    const Ref<GuiPage> first = m_dialogs.CurrentPage();
    m_dialogs.CloseCurrentPage();
    Settle();
    EXPECT_FALSE(first);
    EXPECT_EQ(m_dialogs.CurrentPage()->Get<Probe>()->m_data, 2);
}

TEST_F(PageStacks, AMenuUnderADialogTakesNoInputUntilTheLastDialogCloses) {
    m_dialogs.ShowPage(Dialog::tickets);
    m_menus.MoveToPage(Menu::landing);
    Settle();
    EXPECT_FALSE(IsInteractable(m_menus.CurrentPage()));

    // The dialog closes while the next menu page is still fading in.
    m_menus.MoveToPage(Menu::settings);
    while (!m_menus.CurrentPage() || m_menus.CurrentPage()->Id() != Menu::settings) RunFrames(1);
    m_dialogs.CloseCurrentPage();
    Settle();
    EXPECT_TRUE(IsInteractable(m_menus.CurrentPage()));
    m_dialogs.ShowPage(Dialog::tickets);
    EXPECT_FALSE(IsInteractable(m_menus.CurrentPage()));
}

// A page locks itself when it has started a run or is about to close.
TEST_F(PageStacks, ALockedPageStaysLockedUntilItIsShownAgain) {
    GuiPageLoader::LoadPermanently(Menu::landing);
    m_menus.MoveToPage(Menu::landing);
    while (!m_menus.CurrentPage()) RunFrames(1);
    m_menus.CurrentPage()->SetInteractable(false);
    Settle();
    EXPECT_FALSE(IsInteractable(m_menus.CurrentPage())) << "locked while it opened";
    m_dialogs.ShowPage(Dialog::tickets);
    Settle();
    m_dialogs.CloseCurrentPage();
    Settle();
    EXPECT_FALSE(IsInteractable(m_menus.CurrentPage())) << "a dialog has closed";
    m_menus.CloseAllPages();
    Settle();
    m_menus.MoveToPage(Menu::landing);
    Settle();
    EXPECT_TRUE(IsInteractable(m_menus.CurrentPage()));
}

TEST_F(PageStacks, MenusRaiseBusEventsAndAReplacedPageLeavesTheStack) {
    const MenuEventLog& log = LogMenuEvents();
    m_menus.MoveToPage(Menu::splash);
    Settle();
    m_menus.MoveToPage(Menu::landing, true);
    m_menus.MoveToPage(Menu::inbox, true); // dropped, because another request is pending
    Settle();
    m_menus.MoveToPreviousPage();
    Settle();
    EXPECT_EQ(log.m_events, "first, splash opening, splash opened, splash closing, splash closed, "
                            "landing opening, landing opened, landing closing, landing closed, last");
}

TEST_F(PageStacks, AMenuThatClosesWithinTheCallRaisesClosingBeforeClosed) {
    MenuEventLog& log = LogMenuEvents();
    WritePage(Menu::splash); // no transition delay
    m_menus.MoveToPage(Menu::splash);
    Settle();
    Object::DestroyNow(&FadeTransition::Instance()->Owner());
    log.m_events.clear();
    m_menus.CloseAllPages();
    EXPECT_EQ(log.m_events, "splash closing, splash closed, last");
}

TEST_F(PageStacks, APageThatIsClosedWhileItOpensNeverTakesInput) {
    GuiPageLoader::LoadPermanently(Menu::landing);
    m_menus.MoveToPage(Menu::landing);
    m_menus.CloseAllPages();
    for (int frame = 0; frame < 90; ++frame) {
        RunFrames(1);
        ASSERT_FALSE(IsInteractable(m_registry.GetGuiPageIfLoaded(Menu::landing))) << frame;
    }
    EXPECT_TRUE(m_menus.Empty());
}

TEST_F(PageStacks, TheNetworkDialogCoversOtherDialogsWithoutDroppingThem) {
    Object::Make("listener").Add<DialogSystemListener>();
    m_dialogs.ShowPage(Dialog::revive);
    Device::SetReachability(Device::Network::None); // while the dialog is still opening
    while (!m_dialogs.IsOpen() && !m_dialogs.IsPageWaiting(Dialog::network)) RunFrames(1);
    RunFrames(2);
    m_dialogs.ShowPage(Dialog::tickets);
    Settle();
    Device::SetReachability(Device::Network::Local);
    for (const char* expected : {"tickets", "network", "revive", ""}) {
        EXPECT_EQ(ShownDialog(), expected);
        m_dialogs.CloseCurrentPage();
        Settle();
    }
}

TEST_F(PageStacks, CloseAllAlsoRemovesAPageThatIsBeingCovered) {
    m_dialogs.ShowPage(Dialog::revive);
    Settle();
    m_dialogs.ShowPage(Dialog::tickets);
    m_dialogs.CloseAllPages();
    Settle();
    EXPECT_EQ(ShownDialog(), "tickets"); // a pending request still opens
    m_dialogs.CloseCurrentPage();
    Settle();
    EXPECT_TRUE(m_dialogs.Empty());
}

TEST_F(PageStacks, AMissingOrBrokenPageIsLoggedAndLeavesTheStackIntact) {
    WriteScene("s_menu_inbox", R"(<page kind="Menu" id="inbox" hue="red"/>)");
    m_menus.MoveToPage(Menu::splash);
    Settle();
    m_menus.MoveToPage(Menu::achievements);
    EXPECT_EQ(ShownMenu(), "splash"); // the current page stays open
    m_menus.MoveToPage(Menu::inbox);
    Settle();
    EXPECT_EQ(ShownMenu(), "splash");
    EXPECT_EQ(m_menus.PageCount(), 1);
    EXPECT_NE(TakeErrors().back().find("s_menu_inbox.xml:1: no component of <page> has a member \"hue\""),
              std::string::npos);
}

TEST_F(PageStacks, TheLastRequestForAnOverlayWins) {
    const auto open = [&] { return m_overlays.IsOpen(Overlay::info); };
    const auto shown = [&] {
        const auto* page = GuiPageRegistry::Instance()->GetGuiPageIfLoaded<OverlayPage>(Overlay::info);
        return page && page->IsShowing();
    };
    m_overlays.ShowPage(Overlay::info);
    m_overlays.HidePage(Overlay::info); // before it has loaded
    Settle();
    EXPECT_FALSE(open() || shown() || Scenes::IsLoaded("s_overlay_info"));

    m_overlays.ShowPage(Overlay::info);
    RunFrames(2);
    m_overlays.HidePage(Overlay::info); // fading in
    m_overlays.ShowPage(Overlay::info);
    Settle();
    EXPECT_TRUE(open() && shown());

    m_overlays.HidePage(Overlay::info);
    m_overlays.ShowPage(Overlay::info); // fading out
    m_overlays.HidePage(Overlay::info);
    Settle();
    EXPECT_FALSE(open() || shown() || Scenes::IsLoaded("s_overlay_info"));
}

TEST_F(PageStacks, EventOverlaysArePreloadedOnlyForAnEventRun) {
    const auto race = MakeEvent();
    EXPECT_TRUE(OverlaySystem::ShouldLoadInGame(Overlay::ingame_event, race.get()));
    WritePage(Overlay::ingameHUD);
    WritePage(Overlay::ingame_event);
    m_overlays.LoadInGameOverlays(nullptr);
    m_overlays.ShowPage(Overlay::ingameHUD); // before it has loaded
    Settle();
    m_overlays.HidePage(Overlay::ingameHUD);
    Settle();
    const std::vector<GuiPage*> pages = Scenes::FindAll<GuiPage>();
    ASSERT_EQ(pages.size(), 1u);
    EXPECT_EQ(pages[0], m_registry.GetGuiPageIfLoaded(Overlay::ingameHUD));
    EXPECT_TRUE(pages[0]->IsHidden());
}

TEST_F(PageStacks, UnloadingOneCopyOfAPageKeepsTheOtherRegistered) {
    Scenes::Load("s_overlay_info");
    Scenes::Load("s_overlay_info");
    RunFrames(1);
    Scenes::Unload("s_overlay_info");
    EXPECT_TRUE(m_registry.GetGuiPageIfLoaded(Overlay::info));
}

TEST_F(PageStacks, ABannerBackgroundMatchesTheBannersHeightInPixels) {
    WriteScene("s_overlay_banner", R"(<page kind="Overlay" class="OverlayBanner" id="banner"
                                            m_backgroundSizeHandler="strip"><image name="strip" rect="top 0 0 * 10"/></page>)");
    const auto heightOn = [&](glm::ivec2 screen) {
        Screen::Set(screen);
        m_overlays.ShowPage(Overlay::banner, Value::Of(OverlayBannerParameters{100}));
        Settle();
        const float height = Scenes::FindObject("strip")->Get<Rectangle>()->Size().y;
        m_overlays.HidePage(Overlay::banner);
        Settle();
        return height;
    };
    EXPECT_EQ(heightOn({1000, 1000}), 128);
    EXPECT_EQ(heightOn({500, 1000}), 144);
}

// A random stress test: input, server replies and the end of a run can arrive at any moment.
TEST_F(PageStacks, StayConsistentUnderRandomRequests) {
    const auto pick = [](const auto& pages) {
        return pages[Random::Range(0, static_cast<int>(pages.size()))];
    };
    GuiPageLoader::LoadPermanently(Overlay::info);
    Settle();
    const std::size_t initialSceneCount = Scenes::All().size();
    std::map<Overlay, bool> wanted{{Overlay::info, false}};
    Random::Seed(5);
    for (int step = 0; step < 6000; ++step) {
        if (step % 25 == 0) {
            Settle();
            ASSERT_NO_FATAL_FAILURE(ExpectSettled(wanted)) << "before step " << step;
        }
        const Overlay overlay = pick(overlays);
        switch (Random::Range(0, 15)) {
        case 0:
            m_dialogs.ShowPage(pick(dialogs), Value::Of(step));
            break;
        case 1:
            m_dialogs.EnqueuePage(pick(dialogs), Value::Of(step));
            break;
        case 2:
            m_dialogs.EnqueuePageAfterCurrent(pick(dialogs), Value::Of(step));
            break;
        case 3:
        case 4:
            m_dialogs.CloseCurrentPage();
            break;
        case 5:
            if (step % 5 == 0) m_dialogs.CloseAllPages();
            break;
        case 6:
            m_dialogs.CloseAllPagesExcept(pick(dialogs));
            break;
        case 7:
        case 8:
            m_menus.MoveToPage(pick(menus), step % 3 == 0);
            break;
        case 9:
            m_menus.MoveToPreviousPage();
            break;
        case 10:
            if (step % 7 == 0) m_menus.CloseAllPages();
            break;
        case 11:
            m_overlays.ShowPage(overlay);
            wanted[overlay] = true;
            break;
        case 12:
            m_overlays.HidePage(overlay);
            wanted[overlay] = false;
            break;
        case 13:
            AndroidBackButtonManager::Instance()->BackToExit();
            break;
        default:
            if (GuiPage* page = m_menus.CurrentPage()) page->Close();
        }
        RunFrames(Random::Range(0, 4), Random::Range(0.0f, 0.2f));
    }
    while (!m_dialogs.Empty() || !m_menus.Empty()) {
        m_dialogs.CloseAllPages();
        m_menus.CloseAllPages();
        Settle();
    }
    for (const Overlay page : overlays) m_overlays.HidePage(page);
    Settle();
    EXPECT_FALSE(m_overlays.AnyOpen());
    EXPECT_EQ(Scenes::All().size(), initialSceneCount);
    m_menus.MoveToPage(Menu::landing);
    m_dialogs.ShowPage(Dialog::tickets);
    Settle();
    EXPECT_EQ(ShownMenu() + ShownDialog(), "landingtickets");
}

} // namespace
