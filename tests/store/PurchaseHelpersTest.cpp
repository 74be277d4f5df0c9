#include "content/scoring/Dashing.h"
#include "platform/data/SceneReader.h"
#include "store/purchases/KorrinRingPurchaseManager.h"
#include "store/purchases/PurchaseButton.h"
#include "store/purchases/PurchaseHelper.h"
#include "tests/store/VendorTest.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/store/MerchandiseButton.h"

namespace Zephrun {
namespace {

class PurchaseHelpers : public VendorTest {
protected:
    static bool IsConfirmationOpen() {
        return DialogSystem::Instance()->IsPageOpen(DialogPageIdentifier::purchaseconfirmation);
    }
};

TEST_F(PurchaseHelpers, TheConfirmationReportsTheAnswerAfterItHasClosed) {
    Start();
    std::string answers;
    const PurchaseDialog::PurchaseDelegate report = [&](bool confirmed) {
        answers += confirmed ? "yes " : "no ";
    };
    for (const std::string_view button : {"confirm", "cancel", "back key"}) {
        PurchaseHelper::ShowConfirmation(report);
        WaitForPages();
        EXPECT_TRUE(ScreenText().ends_with("确认购买|确定购买吗？|购买后会立即到账。|取消|购买|"));
        button == "back key" ? Back() : Tap(button);
        WaitForPages();
        EXPECT_FALSE(IsConfirmationOpen());
    }
    EXPECT_EQ(answers, "yes no no ");

    // Gold rings are not worth a question. Another dialog on the screen must stay open.
    DialogSystem::Instance()->ShowPage(DialogPageIdentifier::purchase_confirmed);
    WaitForPages();
    PurchaseHelper::ShowPurchaseConfirmation(purchaseType::Rings, 0, {});
    WaitForPages();
    EXPECT_EQ(answers, "yes no no yes ");
    EXPECT_FALSE(DialogSystem::Instance()->Empty());
}

TEST_F(PurchaseHelpers, AStoreButtonKnowsTheRingsOfItsProduct) {
    Start();
    auto& button = Object::Make("button").Add<PurchaseButton>();
    for (const auto& [product, gold, korrin] :
         {std::tuple{"GoldRingPack1", 3000, 0}, {"KorrinRingPack1", 0, 30}, {"Moon", 0, 0}}) {
        button.SetProductID(product);
        EXPECT_EQ(button.Rings(), gold) << product;
        EXPECT_EQ(button.KorrinRings(), korrin) << product;
    }
}

TEST_F(PurchaseHelpers, ADashIsHandedOverWhenItsPurchaseIsComplete) {
    Start();
    using Item = KorrinRingPurchaseManager::KorrinRingPurchaseItem;
    KorrinRingPurchaseManager& manager = *KorrinRingPurchaseManager::Instance();
    Reward("KorrinRing", 3);
    EXPECT_FALSE(manager.CanAffordItem(Item::KorrinRingPurchaseDash));
    Reward("KorrinRing", 1);
    EXPECT_TRUE(manager.CanAffordItem(Item::KorrinRingPurchaseDash));

    Object::Make("trigger").Add<KorrinRingPurchase>().InitKorrinRingPurchase();
    WaitForPages();
    EXPECT_TRUE(IsConfirmationOpen());
    EXPECT_EQ(Dashing::Instance()->GetChargeProgress(), 0);
    manager.CompleteItemPurchase();
    WaitForPages();
    EXPECT_FALSE(IsConfirmationOpen());
    EXPECT_EQ(Dashing::Instance()->GetChargeProgress(), 1);
}

TEST_F(PurchaseHelpers, AMerchandiseButtonIsHiddenWhereTheShopDoesNotSell) {
    ReplaceData("scenes/merchandise.xml", R"(<scene>
        <object><MerchandiseButtonsController m_countriesActive="us, JP"/></object>
        <object name="button"><MerchandiseButton/></object></scene>)");
    const char* language = std::getenv("LANG");
    const std::string original = language ? language : "";
    Launch("merchandise");
    RunFrame();
    // Without a region, the game's own locale "en_US" counts.
    for (const auto& [locale, isVisible] :
         {std::pair{"ja_JP.UTF-8", true}, {"de_DE.UTF-8", false}, {"C", true}}) {
        setenv("LANG", locale, 1);
        Object& button = Scenes::FindFirst<MerchandiseButton>(Object::Include::Inactive)->Owner();
        button.SetActive(false);
        button.SetActive(true);
        EXPECT_EQ(button.IsActive(), isVisible) << locale;
    }
    setenv("LANG", original.c_str(), 1);
}

} // namespace
} // namespace Zephrun
