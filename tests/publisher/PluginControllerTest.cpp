#include "core/events/PQEventDispatch.h"
#include "core/systems/ProcessManager.h"
#include "platform/Errors.h"
#include "platform/text/Format.h"
#include "publisher/plugin/PQPluginController.h"
#include "publisher/session/MarovoSDKUtil.h"
#include "store/PaymentErrorCode.h"
#include "store/ProvideContentSource.h"
#include "tests/GameTest.h"
#include "tests/platform/EngineTest.h"

namespace Zephrun {
namespace {

class DeviceEventRecorder : public Component {
    REFLECTED
public:
    std::string m_heard;

protected:
    void OnStart() override {
        for (const BusEventInfo& event :
             {BusEventInfo(EventNames::ProductStateChanged), BusEventInfo(EventNames::PurchasesUpdated),
              BusEventInfo(EventNames::ProvideContent), BusEventInfo(EventNames::OnFileIAPPurchase),
              BusEventInfo(EventNames::PaymentFailed), BusEventInfo(EventNames::RestorePurchasesComplete),
              BusEventInfo(EventNames::RestorePurchasesFailed), BusEventInfo(EventNames::OfferDisplayed),
              BusEventInfo(EventNames::OfferNoContent)})
            PQEventDispatch::RegisterInterest(event, this);
    }

private:
    using Text = const std::string&;
    void Event_ProductStateChanged(Text product) { m_heard = "product " + product; }
    void Event_PurchasesUpdated() { m_heard = "purchases"; }
    void Event_ProvideContent(Text product, int32_t quantity, ProvideContentSource source, Text id,
                              Text transaction, Text receipt, Text price, Text currency, int64_t time,
                              Text signature) {
        m_heard =
            Format("{0} {1} {2} {3} {4} {5} {6} {7} {8} {9}", product, quantity, static_cast<int32_t>(source),
                   id, transaction, receipt, price, currency, time, signature);
    }
    void Event_OnFileIAPPurchase(Text a, Text b, Text c, Text d, Text e) { m_heard = a + b + c + d + e; }
    void Event_PaymentFailed(Text product, PaymentErrorCode code) {
        m_heard = Format("{0} failed {1}", product, static_cast<int32_t>(code));
    }
    void Event_RestorePurchasesComplete(int32_t count) { m_heard = "restored " + ToText(count); }
    void Event_RestorePurchasesFailed() { m_heard = "not restored"; }
    void Event_OfferDisplayed(Text slot) { m_heard = "offer in " + slot; }
    void Event_OfferNoContent(Text slot) { m_heard = "nothing in " + slot; }
};
DESCRIBE(DeviceEventRecorder, Component, Event_ProductStateChanged, Event_PurchasesUpdated,
         Event_ProvideContent, Event_OnFileIAPPurchase, Event_PaymentFailed, Event_RestorePurchasesComplete,
         Event_RestorePurchasesFailed, Event_OfferDisplayed, Event_OfferNoContent)

class DeviceMessages : public EngineTest {};

TEST_F(DeviceMessages, RaiseTheirEvents) {
    Object::Make("Application").Add<PQPluginController>();
    DeviceEventRecorder& recorder = Object::Make("recorder").Add<DeviceEventRecorder>();
    RunFrames(1);
    const std::array<const char*, 3> cases[] = {
        {"ProductStateChanged", "pack", "product pack"},
        {"PurchasesUpdated", "", "purchases"},
        {"ProvideContent", "pack\n2\n3\nid\nt\nr\n1.99\nUSD\n5000000000\nsign",
         "pack 2 3 id t r 1.99 USD 5000000000 sign"},
        {"FileIAPPurchase", "a\nb\n\nd\ne\nf", "abde"},
        {"StoreTransactionFailed", "pack\n2", "pack failed 2"},
        {"StoreRestoreComplete", "1\n3", "restored 3"},
        {"StoreRestoreComplete", "0\n3", "not restored"},
        {"OfferDisplayed", "menu", "offer in menu"},
        {"OfferNoContent", "menu", "nothing in menu"},
        {"StoreRestoreComplete", "1", ""},
        {"StoreTransactionFailed", "pack\nsecret", ""},
    };
    for (const auto& [message, text, expected] : cases) {
        m_engine.PostMessage("Application", message, text);
        RunFrames(1);
        EXPECT_EQ(std::exchange(recorder.m_heard, {}), expected) << message;
        const std::vector<std::string> errors = TakeErrors();
        EXPECT_EQ(errors.empty(), *expected != 0);
        for (const std::string& error : errors) EXPECT_EQ(error.find("secret"), error.npos);
    }
}

class QuitHandler : public Component {
    REFLECTED
public:
    void Fail() { throw platform::Error("a broken handler"); }
    void Save() { *m_hasSaved = true; }
    bool* m_hasSaved = nullptr;
};
DESCRIBE(QuitHandler, Component)

struct BrokenSystem : ISystem {
    void ProcessSystemAction(SystemAction, ISystemActionContext*) override {
        throw platform::Error("a broken system");
    }
};

class PluginController : public GameTest {};

TEST_F(PluginController, QuittingSavesInSpiteOfABrokenHandler) {
    Start();
    MarovoSDKUtil& session = MarovoSDKUtil::Instance();
    EXPECT_EQ(session.Session(), 0) << "the first start is not counted";
    session.SetGameTime(100);
    BrokenSystem broken;
    bool hasSaved = false;
    ProcessManager::RegisterSystem(&broken, "BrokenSystem");
    QuitHandler& handler = Object::Make("handler").Add<QuitHandler>();
    handler.m_hasSaved = &hasSaved;
    PQPluginController::OnGameApplicationQuit() += {&handler, &QuitHandler::Fail};
    PQPluginController::OnGameApplicationQuit() += {&handler, &QuitHandler::Save};
    Restart();
    EXPECT_TRUE(hasSaved);
    EXPECT_EQ(TakeErrors().size(), 3u) << "the handler, and both actions of the system";
    EXPECT_EQ(MarovoSDKUtil::Instance().Session(), 1);
    EXPECT_GE(MarovoSDKUtil::Instance().GameTime(), 100);
}

} // namespace
} // namespace Zephrun
