#include "tests/PageOpenings.h"

#include "content/sprites/SpriteInstance.h"
#include "profile/PlayerStateManager.h"
#include "profile/PlayerStateWriter.h"
#include "screens/hud/SpriteBehaviourOverlay.h"
#include "store/catalogue/VendorProduct.h"
#include "store/offers/TargettedOfferManager.h"
#include "tests/Film.h"
#include "tests/RunTest.h"
#include "tests/TextFaults.h"
#include "ui/dialogs/DialogConfirmedPurchaseHelper.h"
#include "ui/dialogs/SpriteEvolveDialog.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/stacks/MenuSystem.h"
#include "ui/stacks/OverlaySystem.h"
#include "ui/store/CurrencyShortfallDialog.h"
#include "ui/store/UIPurchasePopupHelper.h"

namespace {

using namespace Zephrun;

class AllPages : public RunTest {
protected:
    void RunFrame() override {
        RunTest::RunFrame();
        m_openings.Watch();
        if (m_film) m_film->Shoot();
    }

    static void Open(MenuPageIdentifier page) { MenuSystem::Instance()->MoveToPage(page); }
    // With the picture that the dialog's caller brings along.
    static void Open(DialogPageIdentifier page) {
        using enum DialogPageIdentifier;
        DialogSystem& dialogs = *DialogSystem::Instance();
        VendorProduct* const pack = Vendor::GetProduct("KorrinRingPack1");
        SpriteEvolveDialog::DialogProperties evolution;
        DialogConfirmedPurchase::DisplayProperties upgrade;
        switch (page) {
        case purchase_confirmed:
            return UIPurchasePopupHelper::OpenDialog(*pack);
        case currency_shortfall:
            return dialogs.ShowPage(page, {}, [pack](GuiPage& dialog) {
                static_cast<CurrencyShortfallDialog&>(dialog).SetPurchase(pack, {});
            });
        case sprite_evolve_results:
            evolution.m_image = EquipSprite("penny")->DisplayImage();
            return dialogs.ShowPage(page, Value::Of(evolution));
        case upgrade_confirm:
            upgrade.m_character = Courier::Velko;
            return DialogConfirmedPurchaseHelper::OpenDialogConfirmedPurchase(upgrade);
        case targetted_offer:
            TargettedOfferManager::Instance()->DetermineCurrentOffer();
            [[fallthrough]];
        default:
            dialogs.ShowPage(page);
        }
    }
    static void Open(OverlayPageIdentifier page) {
        OverlaySystem::Instance()->ShowPage(page, [](OverlayPage& overlay) {
            if (auto* const companion = overlay.Get<SpriteBehaviourOverlay>())
                companion->SetUpFreeReviveOverlay(EquipSprite("penny")->DisplayImage(), {}, 1, 2);
        });
    }

    // The debug pages are not in the players' program.
    template <class Identifier>
    static std::vector<Identifier> Pages() {
        std::vector<Identifier> pages;
        for (const auto& [name, value] : platform::EnumerationOf<Identifier>().Members()) {
            const bool isForDevelopers = name.starts_with("debug") || name == "level_adjus";
            if (value && !isForDevelopers) pages.push_back(static_cast<Identifier>(value));
        }
        return pages;
    }
    template <class Identifier>
    void OpenAndCheck(Identifier page) {
        SCOPED_TRACE(platform::EnumName(page));
        Open(page);
        RunFor(0.7);
        EXPECT_EQ(m_openings.TakeFaults(), std::set<std::string>{});
        if (m_film) return;
        const auto photograph = [this] { return Photograph(); };
        EXPECT_EQ(FindPaleTexts(platform::EnumName(page), photograph), std::vector<std::string>{});
    }

    void OpenAll();

    PageOpenings m_openings;
    std::optional<Film> m_film;
};

void AllPages::OpenAll() {
    SetRoad(PlainRoad);
    Start();
    TapAndWait("start");
    for (const auto page : Pages<MenuPageIdentifier>()) {
        OpenAndCheck(page);
        DialogSystem::Instance()->CloseAllPagesAndRequests();
        WaitForPages();
    }
    for (const auto page : Pages<DialogPageIdentifier>()) {
        if (page == DialogPageIdentifier::revive) continue; // below
        OpenAndCheck(page);
        DialogSystem::Instance()->CloseAllPagesAndRequests();
        WaitForPages();
    }
    Open(MenuPageIdentifier::landing);
    WaitForPages();
    StartRun();
    for (const auto page : Pages<OverlayPageIdentifier>()) {
        OpenAndCheck(page);
        OverlaySystem::Instance()->HidePage(page);
    }
    OpenAndCheck(DialogPageIdentifier::revive);
}

TEST_F(AllPages, ShowNoPlaceholderWhileTheyOpenAndOnlyReadableTexts) { OpenAll(); }

TEST_F(AllPages, OpenAndCloseWithoutAPop) {
#ifdef __SANITIZE_ADDRESS__
    GTEST_SKIP() << "takes minutes under the sanitisers";
#endif
    m_film.emplace("Pages");
    OpenAll();
    // The game opens this overlay only behind menu pages, which cross-fade. It offers a revive only while the
    // runner lies still; here, the pause page fades in together with the offer.
    constexpr std::string_view known[] = {"Running: menu_background", "revive: the picture changes"};
    EXPECT_EQ(m_film->Report(known), "");
}

// Another device's profile may arrive while any menu page is open. Then the page must look as if it were
// opened afresh.
TEST_F(AllPages, ShowAnotherProfileOnceItIsLoaded) {
    SetSetting("gameServer.host", "none");
    Start();
    TapAndWait("start");
    PassTime(std::chrono::hours(9)); // until no page counts down
    RunFor(1);
    PlayerStateManager& profiles = *PlayerStateManager::Instance();
    const PlayerStateDictionary first = profiles.CurrentDictionary();
    EquipSprite("penny");
    PlayerStateWriter writer("Another device");
    PlayerState::EditablePlayerState& player = writer.PlayerState;
    player.AddRings(12'345);
    player.AddFreeKorrinRings(678);
    player.AddTickets(2);
    player.AddXP(40);
    player.SetBestScore(54'321, {});
    player.SetCharacterUnlocks(-1);
    player.SetCharacterState(Courier::Velko, {5});
    player.SetChainAMission(3);
    player.SetChainBMission(3);
    player.SetAchievementProgress("FirstCourier", 100);
    player.SetMusicVolume(0);
    player.AddToInbox({.ProductId = "GoldRing", .RewardInteger = 77});
    writer.Dispose();
    const PlayerStateDictionary second = profiles.CurrentDictionary();

    const auto textsOf = [this](MenuPageIdentifier page) {
        Open(page);
        RunFor(2);
        DialogSystem::Instance()->CloseAllPagesAndRequests(); // one says that there is no server
        WaitForPages();
        return ScreenText();
    };
    for (const auto page : Pages<MenuPageIdentifier>()) {
        SCOPED_TRACE(platform::EnumName(page));
        profiles.OnDownloadedNewState(first, 1);
        textsOf(page);
        profiles.OnDownloadedNewState(second, 2);
        const std::string shown = textsOf(page);
        textsOf(MenuPageIdentifier::additional_licenses);
        EXPECT_EQ(shown, textsOf(page));
    }
}

} // namespace
