#include "platform/interface/Toggle.h"
#include "profile/PlayerStateManager.h"
#include "profile/PlayerStateWriter.h"
#include "screens/store/RingStore.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLanguage.h"
#include "store/Store.h"
#include "store/catalogue/VendorProduct.h"
#include "store/offers/TargettedOfferManager.h"
#include "tests/TimeZone.h"
#include "tests/store/VendorTest.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/stacks/MenuSystem.h"

namespace Zephrun {
namespace {

class StorePages : public VendorTest {
protected:
    void OpenStore() {
        Start();
        TapAndWait("start");
        TapAndWait("store");
    }
    static std::vector<RingStoreBanner*> Banners() { return Scenes::FindAll<RingStoreBanner>(); }
    static RingStoreBanner& BannerOf(std::string_view product) {
        for (RingStoreBanner* banner : Banners())
            if (banner->ProductId() == product) return *banner;
        throw std::runtime_error("No banner shows " + std::string(product));
    }
};

TEST_F(StorePages, BothTabsSellTheirPacksAndTellTheTruthAboutTheBonus) {
    OpenStore();
    Photograph("build/store_gold.png");
    SetPremiumRings(100);
    for (const std::string_view tab : {"goldTab", "korrinTab"}) {
        const bool isGold = tab == "goldTab";
        Tap(tab);
        RunFor(0.5);
        const VendorProduct& smallest = *Vendor::GetProduct(isGold ? "GoldRingPack1" : "KorrinRingPack1");
        const std::string_view item = isGold ? "GoldRings" : "KorrinRings";
        const auto priceOf = [](const VendorProduct& pack) {
            return pack.IsAppStoreProduct() ? pack.ProductPrice() : pack.CalculateCost(0).m_cost;
        };
        std::size_t packs = 0;
        for (const RingStoreBanner* banner : Banners()) {
            const VendorProduct* const pack = Vendor::GetProduct(banner->ProductId());
            ASSERT_TRUE(pack) << banner->ProductId();
            EXPECT_TRUE(banner->BannerImage()) << banner->ProductId();
            if (banner->IsVipProduct()) continue;
            ++packs;
            const int32_t bonus = pack->GetQuantityOfItem(item) -
                                  priceOf(*pack) * smallest.GetQuantityOfItem(item) / priceOf(smallest);
            EXPECT_EQ(banner->BonusText(),
                      bonus == 0
                          ? ""
                          : Format(PQLanguage::GetText(LanguageStringIdentifier::LABEL_STORE_KRR_EXTRA),
                                   ToText(bonus, "n0")))
                << banner->ProductId();
        }
        EXPECT_EQ(packs, 5u);
    }
    Photograph("build/store_korrin.png");

    Tap("goldTab");
    RunFor(0.5);
    BannerOf("GoldRingPack1").Buy();
    WaitForPages();
    EXPECT_NE(ScreenText().find("|3,000个金环|谢谢你的支持"), std::string::npos) << ScreenText();
    Tap("close");
    EXPECT_EQ(Profile().Rings, 3000);
    EXPECT_EQ(Profile().KorrinRings(), 70);
    WaitForPages();
    RunUntil([] { return !PlayerStateManager::Instance()->HasTransactionsPending(); }); // an upload allocates
    EXPECT_EQ(CountAllocations(1), 0);
}

TEST_F(StorePages, GoingBackShowsTheListOfTheSelectedTab) {
    OpenStore();
    Tap("korrinTab");
    RunFor(0.5);
    MenuSystem::Instance()->MoveToPage(MenuPageIdentifier::inbox);
    WaitForPages();
    BackAndWait();
    EXPECT_NO_THROW(BannerOf("KorrinRingPack1"));
    Tap("goldTab");
    RunFor(0.5);
    EXPECT_NO_THROW(BannerOf("GoldRingPack1"));
}

TEST_F(StorePages, TheDialogShowsTheProductThatTheMissingRingsWereBoughtFor) {
    SetSetting("publisher.payment", "yes");
    OpenStore();
    BannerOf("GoldRingPack1").Buy();
    WaitForPages();
    TapAndWait("buyWithMoney");
    EXPECT_EQ(Profile().Rings, 3000);
    EXPECT_TRUE(Shows("|3,000个金环|谢谢你的支持")) << ScreenText();
}

// Also if a dialog stays open below the answer.
TEST_F(StorePages, EachPageThatSellsAnswersAPaymentAtOnceAndIsThereAgainAfterwards) {
    using enum DialogPageIdentifier;
    DialogSystem& dialogs = *DialogSystem::Instance();
    const auto buyMissingRings = [&] {
        RunFor(0.5);
        ASSERT_TRUE(IsVisible("buyWithMoney")) << ScreenText();
        Tap("buyWithMoney");
    };
    const struct {
        std::string_view Name;
        MenuPageIdentifier Menu;
        DialogPageIdentifier Dialog;
        std::function<void()> Buy;
        bool StaysOpen;
    } cases[] = {
        {"membership", MenuPageIdentifier::landing, vip_main, [&] { Tap("buyMembership"); }, true},
        {"tickets", MenuPageIdentifier::landing, tickets, [&] { Tap("refill"), buyMissingRings(); }, false},
        {"store", MenuPageIdentifier::ringstore, None,
         [&] { BannerOf("GoldRingPack1").Buy(), buyMissingRings(); }, true},
    };
    Start();
    TapAndWait("start");
    for (const auto& [setting, answer] :
         {std::pair("fail", general_information), {"yes", purchase_confirmed}}) {
        SetSetting("publisher.payment", setting);
        for (const auto& row : cases) {
            SCOPED_TRACE(Format("{0}: {1}", row.Name, setting));
            SetPremiumRings(0);
            PlayerStateWriter("Test").PlayerState.SetTickets(0);
            MenuSystem::Instance()->MoveToPage(row.Menu);
            WaitForPages();
            if (PageId(row.Dialog)) dialogs.ShowPage(row.Dialog);
            WaitForPages();
            row.Buy();
            RunFor(1);
            EXPECT_EQ(dialogs.CurrentPageID(), answer) << ScreenText();
            BackAndWait();
            EXPECT_EQ(dialogs.IsPageOpen(row.Dialog), row.StaysOpen && PageId(row.Dialog));
            EXPECT_EQ(MenuSystem::Instance()->CurrentPageID(), row.Menu);
            while (!dialogs.Empty()) BackAndWait();
        }
    }
}

TEST_F(StorePages, TheTrialMembershipIsSoldOnce) {
    SetSetting("publisher.payment", "yes");
    OpenStore();
    Tap("korrinTab");
    RunFor(0.5);
    TapAndWait("buy"); // the lowest pack on the screen
    TapAndWait("close");
    EXPECT_EQ(Profile().KorrinRings(), 950);
    EXPECT_EQ(Profile().VipPurchases, 0);

    BannerOf("VIPModePaidFirstTime").Buy();
    WaitForPages();
    TapAndWait("close");
    EXPECT_EQ(Profile().VipPurchases, 1);
    for (const char* zone : {"UTC", "EST5", "CST-8"}) {
        const TimeZone here(zone);
        EXPECT_EQ(BannerOf("VIPModePaid").VipTimeRemaining(), "6") << zone;
    }
    Photograph("build/store_member.png");
    RunUntil([] { return !PlayerStateManager::Instance()->HasTransactionsPending(); }); // an upload allocates
    EXPECT_EQ(CountAllocations(1), 0);

    // The balances lead here too, but not from here to a second copy of the page.
    Tap("goldTab");
    for (int opened = 0; opened < 2; ++opened) {
        TapAndWait("korrinRings");
        RunFrame();
        EXPECT_EQ(Banners().front()->ProductId(), "VIPModePaid");
        EXPECT_FALSE(Scenes::FindObject("goldTab")->Get<Toggle>()->isOn());
        BackAndWait();
        EXPECT_EQ(MenuSystem::Instance()->CurrentPageID(), MenuPageIdentifier::landing);
    }
    TapAndWait("rings");
    EXPECT_EQ(MenuSystem::Instance()->CurrentPageID(), MenuPageIdentifier::ringstore);
}

TEST_F(StorePages, AnOfferIsShownAFewTimesUntilItIsBought) {
    SetSetting("publisher.payment", "yes");
    Start();
    TargettedOfferManager& offers = *TargettedOfferManager::Instance();
    std::map<std::string, int> shown;
    while (const auto offer = offers.DetermineCurrentOffer()) {
        ++shown[offer->ProductId];
        if (shown.size() == 1) continue;
        // The player buys the second one at once.
        DialogSystem::Instance()->ShowPage(DialogPageIdentifier::targetted_offer);
        WaitForPages();
        Photograph("build/targetted_offer.png");
        const int32_t before = Profile().KorrinRings();
        TapAndWait("buy");
        TapAndWait("close");
        EXPECT_EQ(Profile().KorrinRings() - before,
                  Vendor::GetProduct(offer->ProductId)->GetQuantityOfItem("KorrinRings"));
    }
    ASSERT_EQ(shown.size(), 2u);
    EXPECT_EQ(shown.begin()->second + shown.rbegin()->second, 3 + 1);

    // A new campaign forgets the purchase, and the player has seen that offer only once.
    {
        PlayerStateWriter writer("An earlier campaign");
        writer.PlayerState.SetTargettedOfferPurchaseID(-1);
    }
    const auto offer = offers.DetermineCurrentOffer();
    ASSERT_TRUE(offer);
    EXPECT_EQ(shown[offer->ProductId], 1);

    // A purchase counts even if no page waits for its payment any more.
    Corvane::Store::ReportPayment(Vendor::GetProduct(offer->ProductId)->AppStoreID(), 1, "a late payment");
    WaitForPages();
    EXPECT_FALSE(offers.DetermineCurrentOffer());
}

TEST_F(StorePages, TheBundleIsSoldByItsDialog) {
    SetSetting("publisher.payment", "yes");
    Start();
    DialogSystem::Instance()->ShowPage(DialogPageIdentifier::bundle_upsell);
    WaitForPages();
    Photograph("build/bundle_upsell.png");
    TapAndWait("buy");
    TapAndWait("close");
    EXPECT_EQ(Profile().KorrinRings(), 60);
    EXPECT_EQ(Profile().Rings, 6000);
    EXPECT_TRUE(DialogSystem::Instance()->Empty());
}

} // namespace
} // namespace Zephrun
