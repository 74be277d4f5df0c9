#include "core/events/PQEventDispatch.h"
#include "core/save/PQPropertyList.h"
#include "platform/input/Input.h"
#include "platform/window/Screen.h"
#include "profile/PlayerStateManager.h"
#include "publisher/adverts/MarovoADRewardLogic.h"
#include "shell/flow/PauseSystem.h"
#include "store/PaymentErrorCode.h"
#include "store/Store.h"
#include "store/catalogue/VendorProduct.h"
#include "tests/store/VendorTest.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/stacks/MenuSystem.h"
#include "ui/stacks/OverlaySystem.h"

namespace Zephrun {
namespace {

// What a purchase has reported: one "bought" or "failed" for each call of its callback.
struct Answers {
    Vendor::OnPurchaseComplete Callback(bool charge = true) {
        return [this, charge](bool success, PlayerStateWriter* writer, Vendor::VendorContext* context) {
            EXPECT_EQ(success, writer != nullptr);
            EXPECT_TRUE(context);
            Text += success ? "bought " : "failed ";
            return charge;
        };
    }
    std::string Take() { return std::exchange(Text, {}); }

    std::string Text;
};

class PurchaseTest : public VendorTest {
protected:
    // Gold rings, premium rings, and kites, which the tests buy.
    using Balance = std::array<int32_t, 3>;

    static void SetRings(int32_t gold, int32_t korrin) {
        PlayerStateWriter writer("Test");
        writer.PlayerState.AddRings(gold - Profile().Rings);
        writer.PlayerState.SpendKorrinRings(Profile().KorrinRings());
        writer.PlayerState.AddFreeKorrinRings(korrin);
    }
    static Balance Owned() {
        return {Profile().Rings, Profile().KorrinRings(), Profile().GetInventoryCount("Kite")};
    }
    static std::string LastTransaction() {
        return PlayerStateManager::Instance()->PlayerStateDataTransactions().back().m_transactionName;
    }
    static std::size_t Transactions() {
        return PlayerStateManager::Instance()->PlayerStateDataTransactions().size();
    }

    Answers m_answers; // outlives the callbacks
};

TEST_F(PurchaseTest, APurchaseWithRingsIsOneTransactionOrNothing) {
    StartWith({{R"(m_id="Kite" m_productCategory="InGameProduct")",
                Items({{"Kite", 1}}) + R"(<m_cost><item m_cost="100"/><item m_type="KorrinRings" m_cost="4"/>
                                                   <item m_cost="-1"/></m_cost>)"}});
    const struct {
        std::string_view Name;
        std::string_view Product;
        int32_t Quantity, PriceIndex;
        bool IsPromptOn, IsCharged;
        std::string_view Answer;
        Balance Change;
    } cases[] = {
        {"gold", "Kite", 2, 0, true, true, "bought ", {-200, 0, 2}},
        {"premium", "Kite", 1, 1, true, true, "bought ", {0, -4, 1}},
        {"declined charge", "Kite", 1, 0, true, false, "bought ", {0, 0, 1}},
        {"short, and no pack is large enough", "Kite", 3, 0, true, true, "failed ", {0, 0, 0}},
        {"short without a prompt", "Kite", 3, 0, false, true, "", {0, 0, 0}},
        {"overflow", "Kite", 1 << 30, 0, true, true, "failed ", {0, 0, 0}},
        {"end mark", "Kite", 1, 2, true, true, "failed ", {0, 0, 0}},
        {"unknown product", "Moon", 1, 0, true, true, "", {0, 0, 0}},
    };
    for (const auto& row : cases) {
        SetRings(250, 5);
        const Balance before = Owned();
        const std::size_t transactions = Transactions();
        Vendor::PurchaseContext purchase(row.Product);
        purchase.Quantity = row.Quantity;
        purchase.PurchaseIndex = row.PriceIndex;
        purchase.PromptWhenShortOfFunds = row.IsPromptOn;
        Vendor::AttemptPurchase(purchase, m_answers.Callback(row.IsCharged));

        EXPECT_EQ(m_answers.Take(), row.Answer) << row.Name;
        for (std::size_t i = 0; i < before.size(); ++i)
            EXPECT_EQ(Owned()[i] - before[i], row.Change[i]) << row.Name << ", balance " << i;
        EXPECT_EQ(Transactions() - transactions, row.Answer == "bought " ? 1u : 0u) << row.Name;
    }
}

TEST_F(PurchaseTest, TwoPurchasesThatWaitForAWriterCannotOverdrawTheBalance) {
    StartWith({{R"(m_id="Kite")", Items({{"Kite", 1}}) + R"(<m_cost><item m_cost="200"/></m_cost>)"}});
    SetRings(250, 0);
    {
        PlayerStateWriter writer("Another change");
        for (int i = 0; i < 2; ++i) Vendor::AttemptPurchase("Kite", 0, true, m_answers.Callback());
        RunFor(0.1);
        EXPECT_EQ(m_answers.Take(), "");
    }
    RunFor(0.1);
    EXPECT_EQ(m_answers.Take(), "bought failed ");
    EXPECT_EQ(Owned(), (Balance{50, 0, 1}));
    EXPECT_EQ(LastTransaction(), "GoldRingVendorPurchase: Kite");
}

TEST_F(PurchaseTest, AnAdvertPaysOnlyIfItWasWatched) {
    StartWith({{R"(m_id="Kite")", Items({{"Kite", 1}})}});
    const MarovoADRewardLogic& adverts = MarovoADRewardLogic::Instance();
    Vendor::PurchaseContext purchase("Kite");
    purchase.PayWithIncentivisedAd = true;
    const auto watch = [&] {
        RunUntil([&] { return adverts.IsADReady(); });
        Vendor::AttemptPurchase(purchase, m_answers.Callback());
        Vendor::AttemptPurchase(purchase, m_answers.Callback());
        EXPECT_EQ(m_answers.Take(), "failed ") << "the next advert is not ready yet";
        RunFrame();
    };

    watch();
    Tap("no"); // closes it early
    EXPECT_EQ(m_answers.Take(), "failed ");
    EXPECT_EQ(Owned()[2], 0);

    watch();
    RunFor(2.9);
    EXPECT_EQ(m_answers.Take(), "");
    RunFor(0.3);
    EXPECT_EQ(m_answers.Take(), "bought ");
    adverts.OnAdFinshResult(true, "reward_1");
    EXPECT_EQ(Owned()[2], 1) << "one advert pays once";
}

// --- Real money, with the game's own catalogue ---

class PaymentTest : public PurchaseTest {
protected:
    static constexpr const char* pack = "KorrinRingPack1";
    static constexpr const char* packId = "zephrun.korrin_rings_1";

    PaymentTest() {
        SetSetting("publisher.payment", "silent"); // the tests send the results themselves
        Start();
    }
    void Buy() {
        Vendor::AttemptPurchase(pack, 0, true, m_answers.Callback());
        RunFor(0.5);
        EXPECT_TRUE(IsBlocked());
        EXPECT_EQ(m_answers.Take(), "");
    }
    static bool IsBlocked() {
        return OverlaySystem::Instance()->IsOpen(OverlayPageIdentifier::purchase_blocker);
    }
    static void Pay(std::string_view appStoreId, ProvideContentSource source, const std::string& identifier) {
        PQEventDispatch::GenerateEvent(EventNames::ProvideContent, std::string(appStoreId), 1, source,
                                       identifier, Format("{0} {1}", EnumName(source), appStoreId), "receipt",
                                       "6", "CNY", 0, "signature");
    }
    static void FinishPayment(ZNADPayEnum result) {
        MarovoSDKPay::Instance().OnPayFinshResult(result, packId, "an order");
    }
};

TEST_F(PaymentTest, EveryResultIsAnsweredOnceAndOnlyAPaymentIsGranted) {
    using Source = ProvideContentSource;
    const auto identifier = [] { return Corvane::Store::LastCallbackData(); };
    const struct {
        std::string_view Name;
        std::function<void()> Result;
        std::string_view AnswerAtOnce;
        double Seconds; // until the answer
        int32_t Rings;
    } cases[] = {
        {"paid", [] { FinishPayment(ZNADPayEnum::Success); }, "bought ", 0, 30},
        {"restored", [&] { Pay(packId, Source::Restored, identifier()); }, "bought ", 0, 30},
        {"the same payment again", [&] { Pay(packId, Source::Restored, identifier()); }, "", 3.5, 0},
        {"an earlier payment", [] { Pay(packId, Source::Purchase, "1"); }, "", 2, 30},
        {"another product", [&] { Pay("zephrun.korrin_rings_2", Source::Purchase, identifier()); }, "", 2,
         100},
        {"refund", [&] { Pay(packId, Source::Refunded, identifier()); }, "", 3.5, 0},
        {"no result", [] {}, "", 3.5, 0},
        {"still paying", [] { FinishPayment(ZNADPayEnum::Paying); }, "", 3.5, 0},
        {"cancelled", [] { FinishPayment(ZNADPayEnum::Cancel); }, "", 2, 0},
    };
    for (const auto& row : cases) {
        SetRings(0, 0);
        Buy();
        row.Result();
        EXPECT_EQ(m_answers.Take(), row.AnswerAtOnce) << row.Name;
        EXPECT_EQ(IsBlocked(), row.AnswerAtOnce.empty()) << row.Name;
        EXPECT_EQ(Profile().KorrinRings(), row.Rings) << row.Name;
        if (row.Seconds > 0) {
            RunFor(row.Seconds - 0.1);
            EXPECT_EQ(m_answers.Take(), "") << row.Name;
            RunFor(0.2);
            EXPECT_EQ(m_answers.Take(), "failed ") << row.Name;
        }
        EXPECT_FALSE(IsBlocked()) << row.Name;
        WaitForPages();
        if (DialogSystem::Instance()->IsPageOpen(DialogPageIdentifier::purchase_confirmed)) Tap("close");
        RunFor(5);
        EXPECT_EQ(m_answers.Take(), "") << row.Name;
    }
    EXPECT_TRUE(Vendor::HasRealMoneyPurchaseBeenMadeThisSession());
}

TEST_F(PaymentTest, AFailureIsReportedAfterItsMessage) {
    const std::string_view failed = "购买没有成功";
    const auto readMessage = [&](std::string_view title) {
        WaitForPages();
        EXPECT_NE(ScreenText().find(title), std::string::npos) << ScreenText();
        EXPECT_EQ(m_answers.Take(), "");
        BackAndWait(); // presses the message's only button
        EXPECT_EQ(m_answers.Take(), "failed ");
    };
    Buy();
    PQEventDispatch::GenerateEvent(EventNames::PaymentFailed, packId,
                                   PaymentErrorCode::HaveReachedSpendingLimit);
    EXPECT_FALSE(IsBlocked());
    readMessage("已达消费上限");

    Buy();
    FinishPayment(ZNADPayEnum::Fail);
    EXPECT_FALSE(IsBlocked());
    readMessage(failed);

    Corvane::Store::RequestedProducts().clear(); // no prices are known
    Vendor::AttemptPurchase(pack, 0, true, m_answers.Callback());
    readMessage(failed);
}

TEST_F(PaymentTest, ARunStaysPausedAfterTheLastDialogOverItHasClosed) {
    StartRun();
    SetRings(0, 0);
    const PauseSystem& pauses = *PauseSystem::Instance();
    Vendor::AttemptPurchase("Revive", 0, true, m_answers.Callback()); // costs 2 premium rings
    WaitForPages();
    EXPECT_TRUE(pauses.IsPaused());
    Tap("buyWithMoney");
    FinishPayment(ZNADPayEnum::Success);
    WaitForPages();
    EXPECT_EQ(m_answers.Take(), "bought ");
    EXPECT_EQ(Profile().KorrinRings(), 28);
    Tap("close");
    WaitForPages();
    RunFor(pauses.UnpauseDuration() + 0.5);
    EXPECT_TRUE(pauses.IsPaused());
    EXPECT_EQ(MenuSystem::Instance()->CurrentPageID(), MenuPageIdentifier::pause);
}

TEST_F(PaymentTest, TheTotalAndTheOpenOrdersAreSaved) {
    Buy();
    MarovoSDKPay::Instance().OnSaveMarovoOrder(R"({"keys":[],"values":[]})");
    FinishPayment(ZNADPayEnum::Success);
    Restart();
    EXPECT_EQ(Vendor::PayMoney(), 600);
    EXPECT_EQ(Profile().KorrinRings(), 30);
    EXPECT_FALSE(Vendor::HasRealMoneyPurchaseBeenMadeThisSession());
}

TEST_F(PaymentTest, WhatWasPaidForIsGrantedOnceWhicheverProfileThePlayerKeeps) {
    using Source = ProvideContentSource;
    SetSetting("gameServer.host", "none");
    Restart();
    SetRings(0, 0);
    const auto manager = [] { return PlayerStateManager::Instance(); };
    const auto receipts = [&] {
        return std::ranges::count_if(manager()->PlayerStateDataTransactions(), [](const auto& transaction) {
            return transaction.m_iapInfo.has_value();
        });
    };
    const PlayerStateDictionary cloud = manager()->CurrentDictionary();
    Pay(packId, Source::Purchase, "");
    Pay("zephrun.vip_week", Source::Purchase, "");
    const PlayerStateDictionary paid = manager()->CurrentDictionary();

    // The game is killed after this many frames.
    for (const int frames : {0, 1, 2, 10}) {
        SCOPED_TRACE(frames);
        manager()->OnConflict(cloud, 10 + frames);
        manager()->ResolveConflictAcceptServerVersion();
        for (int i = 0; i < frames; ++i) RunFrame();
        RestartAfterKill();
        RunFor(0.1);
        EXPECT_EQ(Profile().KorrinRings(), 30);
        EXPECT_EQ(Profile().VipDurationHours, 168);
        EXPECT_EQ(receipts(), 2);
    }

    // The payments have reached the server, but its answer has not reached the device.
    for (const bool keepsCloud : {false, true}) {
        SCOPED_TRACE(keepsCloud);
        manager()->OnConflict(paid, 30);
        if (keepsCloud)
            manager()->ResolveConflictAcceptServerVersion();
        else
            manager()->ResolveConflictAcceptLocalVersion();
        RunFor(0.1);
        EXPECT_EQ(Profile().KorrinRings(), 30);
        EXPECT_EQ(receipts(), 0);
    }

    // The player has paid on another device, and keeps the profile of this one.
    manager()->OnDownloadedNewState(cloud, 40);
    EXPECT_EQ(Profile().KorrinRings(), 0);
    manager()->OnConflict(paid, 41);
    manager()->ResolveConflictAcceptLocalVersion();
    RunFor(0.1);
    EXPECT_EQ(Profile().KorrinRings(), 30);
    EXPECT_EQ(receipts(), 0);
}

TEST_F(VendorTest, WithoutALoginThereAreNoPayments) {
    Launch("s_vendor");
    RunFrame();
    ASSERT_TRUE(Vendor::NotNull());
    EXPECT_FALSE(MarovoSDKPay::Instance().OnPayFinshResult);
    PQPropertyList properties;
    PQEventDispatch::GenerateEvent(EventNames::OnPropertyStoreSave, properties);
    EXPECT_FALSE(properties.PropertyValid("ZNSDKPayMoney"));
}

// --- Played by touch ---

class StorePageTest : public PaymentTest {
protected:
    // A page with one button for each purchase, opened from the landing page.
    StorePageTest() {
        const auto button = [](std::string_view name, int height, std::string_view product) {
            return Format(R"xml(<button name="{0}" rect="center 0 {1} 256 92" style="gold"
                                        onClick="this.AttemptPurchase()">
                                  <ProductPurchaseHelper m_productID="{2}"/></button>)xml",
                          name, height, product);
        };
        ReplaceData("scenes/pages/s_menu_ringstore.xml",
                    R"(<page kind="Menu" id="ringstore"><group rect="fill">)" +
                        button("upgrade", 200, "CharacterUpgrade") + button("money", -250, pack) +
                        "</group></page>");
        TapAndWait("start");
        TapAndWait("store");
    }
    static std::array<int32_t, 2> Rings() { return {Profile().Rings, Profile().KorrinRings()}; }
};

TEST_F(StorePageTest, APackForPremiumRingsContinuesThePurchaseThatRanShort) {
    SetRings(50, 100);
    TapAndWait("upgrade"); // costs 100 gold rings
    Photograph("build/shortfall.png");
    const std::string offer = "金环不够了|3,000个金环|一把金环|要补充一些金环吗？|取消|30|";
    EXPECT_TRUE(ScreenText().ends_with(offer)) << ScreenText();
    EXPECT_EQ(Rings(), (std::array{50, 100}));

    // The back key and the grey button both end the purchase, so the next tap starts a new one.
    Back();
    WaitForPages();
    EXPECT_TRUE(DialogSystem::Instance()->Empty());
    TapAndWait("upgrade");
    TapAndWait("cancel");
    EXPECT_TRUE(DialogSystem::Instance()->Empty());
    EXPECT_EQ(Rings(), (std::array{50, 100}));

    TapAndWait("upgrade");
    for (int i = 0; i < 5 && IsVisible("buyWithKorrinRings"); ++i) Tap("buyWithKorrinRings");
    Back();
    WaitForPages();
    const std::array expected{50 + 3000 - 100, 100 - 30};
    EXPECT_EQ(Rings(), expected);
    EXPECT_TRUE(DialogSystem::Instance()->Empty());

    // The process is killed: the next start has only what was on the disk at this moment.
    const TestFolder disk;
    constexpr auto options =
        std::filesystem::copy_options::recursive | std::filesystem::copy_options::overwrite_existing;
    std::filesystem::copy(DataFolder().Path(), disk.Path(), options);
    Stop();
    GameDriver next(2);
    std::filesystem::copy(disk.Path(), next.DataFolder().Path(), options);
    next.Start();
    EXPECT_EQ(Rings(), expected);
}

TEST_F(StorePageTest, NothingElseCanHappenDuringAPayment) {
    RunFor(0.5); // until the player has seen the button
    const std::vector<VisibleButton> buttons = VisibleButtons();
    const glm::vec2 button = std::ranges::find(buttons, "money", &VisibleButton::Name)->Center;
    for (const int finger : {0, 1}) Input::Device().Press(finger, button);
    RunFrame();
    Input::Device().Lift(0);
    RunFrame();
    const std::string payment = Corvane::Store::LastCallbackData();
    EXPECT_NE(payment, "");
    Input::Device().Lift(1);
    RunFrame();
    TapAt(button);
    EXPECT_EQ(Corvane::Store::LastCallbackData(), payment) << "a double tap pays once";
    BackAndWait();
    EXPECT_EQ(MenuSystem::Instance()->CurrentPageID(), MenuPageIdentifier::ringstore);

    RunUntil([] { return !IsBlocked(); }); // no result arrives
    TapAt(button);
    EXPECT_EQ(Corvane::Store::LastCallbackData(), payment) << "the blocker still fades out";
    WaitForPages();
    TapAndWait("money");
    EXPECT_NE(Corvane::Store::LastCallbackData(), payment);
}

TEST_F(PaymentTest, AResultMayArriveBeforeTheBlockerCanBeShownAgain) {
    Buy();
    RunUntil([] { return !IsBlocked(); });
    Vendor::AttemptPurchase(pack, 0, true, m_answers.Callback());
    FinishPayment(ZNADPayEnum::Success);
    WaitForPages();
    RunFor(1);
    EXPECT_FALSE(IsBlocked());
    EXPECT_EQ(Profile().KorrinRings(), 30);
}

} // namespace
} // namespace Zephrun
