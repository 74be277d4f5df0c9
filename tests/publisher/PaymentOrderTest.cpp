#include "platform/window/SystemDialogs.h"
#include "profile/PlayerStateManager.h"
#include "profile/PlayerStateWriter.h"
#include "publisher/bridge/ZNUtil.h"
#include "publisher/payments/MarovoSDKPay.h"
#include "store/Vendor.h"
#include "tests/BlockedSave.h"
#include "tests/GameTest.h"
#include "ui/stacks/DialogSystem.h"

namespace Zephrun {
namespace {

// Real-money purchases, from the order to the grant.
class PaymentOrders : public GameTest {
protected:
    static int32_t Rings() { return PlayerState::Instance()->KorrinRings(); }
    // The packs 1 and 2 hold 30 and 100 premium rings. The text collects the answers.
    void Buy(int pack) {
        Vendor::AttemptPurchase("KorrinRingPack" + ToText(pack), 0, true,
                                [this, pack](bool success, auto...) {
                                    m_answers += ToText(pack) + (success ? " bought " : " failed ");
                                    return true;
                                });
    }
    void BuyUntilAsked(int pack) {
        Buy(pack);
        RunUntil([] { return SystemDialogs::Get().Current() != nullptr; });
    }
    // Starts a payment and returns its order, which has the format of the SDK's results.
    std::string Order(int pack) {
        MarovoOrders orders;
        MarovoSDKPay& payments = MarovoSDKPay::Instance();
        const MarovoSDKPay::SaveOrderAction save = payments.OnSaveMarovoOrder;
        payments.OnSaveMarovoOrder = [&](const std::string& text) {
            orders = ZNSerializeDictionary::DicFromJson(text);
            save(text);
        };
        Buy(pack);
        payments.OnSaveMarovoOrder = save;
        return orders.empty() ? "" : orders.rbegin()->second;
    }
    void Report(const char* result, const std::string& order) {
        GameEngine().PostMessage("ZNSdk", result, order);
        RunFor(0.1);
    }
    std::string TakeAnswers() { return std::exchange(m_answers, {}); }
    static std::size_t SavedOrders() {
        PQPropertyStore::Save();
        const std::string orders = PQPropertyStore::ActiveProperties().AsString("ZNSDKPayOrder");
        return ZNSerializeDictionary::DicFromJson(orders).size();
    }

private:
    std::string m_answers;
};

TEST_F(PaymentOrders, AGameThatEndsDuringAPaymentGrantsExactlyWhatWasPaidFor) {
    std::optional<NonCriticalPlayerStateWriter> change;
    const struct {
        std::string_view Moment;
        std::function<void()> Pay;
        int32_t Rings;
        bool IsKilled = true;
    } ends[] = {
        {"before the answer", [] {}, 0},
        {"before the result arrives", [] { SystemDialogs::Get().Current()->OnAnswered(true); }, 30},
        {"before the result arrives, by quitting", [] { SystemDialogs::Get().Current()->OnAnswered(true); },
         30, false},
        {"while the profile is being changed",
         [&] {
             change.emplace();
             const int32_t before = Rings();
             Tap("yes");
             change.emplace(); // a correction of the clock has used a writer of its own, which ends this one
             RunFor(0.2);
             EXPECT_EQ(Rings(), before);
             // Only the game itself can remember this payment.
             std::filesystem::remove(DataFolder() / "publisher-paid-orders");
         },
         30},
        {"after the grant", [&] { Tap("yes"); }, 30},
    };
    Start();
    int32_t expected = 0;
    for (const auto& end : ends) {
        BuyUntilAsked(1);
        end.Pay();
        expected += end.Rings;
        end.IsKilled ? RestartAfterKill() : Restart();
        change.reset();
        RunFor(5); // the publisher repeats the last payments
        EXPECT_EQ(Rings(), expected) << end.Moment;
    }
    Restart();
    RunFor(5);
    EXPECT_EQ(Rings(), expected);
}

TEST_F(PaymentOrders, APaymentOfAKilledGameCanBeConfirmedMuchLater) {
    SetSetting("publisher.payment", "silent");
    SetFrameRate(10);
    Start();
    const std::string order = Order(1);
    for (int i = 0; i < 25; ++i) MarovoSDKPay::Instance().OnPay("abandoned", 600, "");
    RestartAfterKill();
    RunFor(120);
    Restart();
    Report("paySuccess", order);
    EXPECT_EQ(Rings(), 30);
    EXPECT_EQ(SavedOrders(), 25);
}

TEST_F(PaymentOrders, APaidOrderWaitsUntilTheCatalogueHasItsProductAgain) {
    constexpr const char* file = "scenes/s_vendor.xml";
    const std::string catalogue = *Files::ReadText((GameHost::FindData() / file).string());
    std::string otherCatalogue = catalogue;
    const std::string_view product = "zephrun.korrin_rings_1\"";
    otherCatalogue.replace(otherCatalogue.find(product), product.size(), "another\"");

    Start();
    BuyUntilAsked(1);
    SystemDialogs::Get().Current()->OnAnswered(true);
    ReplaceData(file, otherCatalogue);
    RestartAfterKill();
    RunFor(5);
    std::filesystem::remove(DataFolder() / "publisher-paid-orders"); // so only the game remembers the payment
    Restart();
    RunFor(65);
    EXPECT_EQ(Rings(), 0);
    EXPECT_EQ(TakeErrors().size(), 2u);

    ReplaceData(file, catalogue);
    for (int start = 0; start < 2; ++start) {
        Restart();
        RunFor(5);
        EXPECT_EQ(Rings(), 30);
    }
    EXPECT_EQ(SavedOrders(), 0);
}

TEST_F(PaymentOrders, NoPaymentStartsIfItsOrderCannotBeSaved) {
    Start();
    {
        const BlockedSave fullDisk;
        Buy(1);
        WaitForPages();
        EXPECT_FALSE(SystemDialogs::Get().Current());
        EXPECT_TRUE(Shows("存不下这笔订单")) << ScreenText();
        TapAndWait("confirm");
        EXPECT_EQ(TakeAnswers(), "1 failed ");
        TakeErrors();
    }
    EXPECT_EQ(SavedOrders(), 0);
    BuyUntilAsked(1);
    Tap("yes");
    RunFor(0.1);
    EXPECT_EQ(Rings(), 30);
}

TEST_F(PaymentOrders, PaymentsWhoseGrantCouldNotBeSavedAreGrantedAgainAfterARestart) {
    SetSetting("publisher.payment", "silent"); // only the game remembers the payments
    SetSetting("gameServer.host", "none");
    Start();
    const std::string orders[] = {Order(1), Order(2)};
    {
        const BlockedSave fullDisk;
        for (const std::string& order : orders) {
            {
                const NonCriticalPlayerStateWriter change; // the grant has to wait for it
                Report("paySuccess", order);
            }
            RunFor(2);
        }
        EXPECT_EQ(Rings(), 130);
        TakeErrors();
    }
    for (int start = 0; start < 2; ++start) {
        RestartAfterKill();
        RunFor(5);
        EXPECT_EQ(Rings(), 130);
    }
}

TEST_F(PaymentOrders, AGrantThatReachedTheServerButNotTheSaveIsNotRepeated) {
    Start();
    // The publisher repeats the payment before the server's profile has arrived, then after it.
    for (const int32_t expected : {30, 60}) {
        BuyUntilAsked(1);
        {
            const BlockedSave fullDisk;
            Tap("yes");
            RunUntil([] { return !PlayerStateManager::Instance()->HasTransactionsPending(); });
            TakeErrors();
        }
        RestartAfterKill();
        RunFor(5);
        PlayerStateManager::Instance()->ResolveConflictAcceptServerVersion();
        RunFor(5);
        EXPECT_EQ(Rings(), expected);
    }
}

TEST_F(PaymentOrders, AnOrderThatWasGrantedBeforeAKillIsNotGrantedToANewProfile) {
    SetSetting("publisher.payment", "silent");
    Start();
    const std::string order = Order(1);
    Report("paySuccess", order);
    EXPECT_EQ(Rings(), 30);
    RestartAfterKill();
    PlayerStateManager::Instance()->DebugClearEntirePlayerState();
    RunFor(1);
    EXPECT_EQ(Rings(), 0);
    Report("paySuccess", order);
    EXPECT_EQ(Rings(), 0);
}

TEST_F(PaymentOrders, TheAnswerDecidesAndThePurchaseRecordIsKeptForTheServer) {
    SetSetting("gameServer.host", "none");
    Start();
    const auto transactions = [] { return PlayerStateManager::Instance()->PlayerStateDataTransactions(); };
    const std::size_t before = transactions().size();
    BuyUntilAsked(1);
    Tap("no");
    RunFor(3);
    EXPECT_EQ(TakeAnswers(), "1 failed ");
    EXPECT_EQ(transactions().size(), before);

    BuyUntilAsked(1);
    Tap("yes");
    RunFor(0.1);
    EXPECT_EQ(TakeAnswers(), "1 bought ");
    EXPECT_EQ(Rings(), 30);
    ASSERT_EQ(transactions().size(), before + 1);
    EXPECT_EQ(transactions().back().m_iapInfo->m_productId, "zephrun.korrin_rings_1");
}

TEST_F(PaymentOrders, EachOrderOfTheSameSecondIsGranted) {
    SetSetting("publisher.payment", "yes");
    Start();
    Buy(1);
    Buy(2);
    RunFor(0.5);
    EXPECT_EQ(Rings(), 130);
    EXPECT_EQ(TakeAnswers(), "2 bought ") << "the second purchase took the place of the first";

    // The clock was ahead during earlier payments.
    {
        PlayerStateWriter writer("Earlier payments");
        for (int64_t second = 0; second < 60; ++second) {
            writer.PlayerState.RecordPayment(Format("10001-1-{0}-1", ZNUtil::NowTimestampSecond() + second),
                                             "zephrun.korrin_rings_1");
        }
    }
    Buy(1);
    RunFor(0.5);
    EXPECT_EQ(Rings(), 160);
}

TEST_F(PaymentOrders, AResultCountsOnceAndOnlyForItsOwnOrder) {
    SetSetting("publisher.payment", "silent"); // this test sends the results itself
    Start();
    const auto replace = [](std::string text, std::string_view part, std::string_view with) {
        return text.replace(text.find(part), part.size(), with);
    };
    const std::string first = Order(1);
    ASSERT_NE(first, "");
    Report("paySuccess", replace(first, "600", "1"));
    Report("paySuccess", replace(first, "rings_1", "rings_2"));
    Report("paySuccess", "{}");
    EXPECT_EQ(Rings(), 0);

    // The first payment succeeds while the second one is under way.
    const std::string second = Order(2);
    Report("paying", first);
    Report("payCancel", first);
    for (int i = 0; i < 2; ++i) Report("paySuccess", first);
    EXPECT_EQ(Rings(), 30);
    EXPECT_EQ(TakeAnswers(), "");
    Report("payFail", second);
    Report("paySuccess", second);
    EXPECT_EQ(Rings(), 30);
    RunFor(1);
    while (!DialogSystem::Instance()->Empty()) BackAndWait(); // one for each payment
    EXPECT_EQ(TakeAnswers(), "2 failed ");
}

TEST_F(PaymentOrders, AResultWithoutFieldsBelongsToTheOrderBeforeItAlsoIfItHasToWait) {
    SetSetting("publisher.payment", "silent");
    Start();
    const std::string first = Order(1), second = Order(2);
    {
        const NonCriticalPlayerStateWriter change;
        Report("paying", first);
        Report("order_id", "a receipt");
        Report("paying", second);
    }
    RunFor(0.2);
    EXPECT_EQ(Rings(), 30);
}

TEST_F(PaymentOrders, ADamagedListOfOrdersIsEmpty) {
    SetSetting("publisher.payment", "silent");
    Start();
    MarovoSDKPay& payments = MarovoSDKPay::Instance();
    for (const std::string_view text :
         {"{", "[]", "7", R"({"keys":3,"values":"a"})", R"({"keys":["a","b"]})"}) {
        EXPECT_TRUE(ZNSerializeDictionary::DicFromJson(text).empty()) << text;
        payments.LoadOrderLocal(std::string(text));
        Report("paySuccess", R"({"cp_order_id":"a"})");
    }
    EXPECT_EQ(Rings(), 0);
    Report("paySuccess", Order(1));
    EXPECT_EQ(Rings(), 30);
}

} // namespace
} // namespace Zephrun
