#include "platform/text/Format.h"
#include "publisher/bridge/ZNSDK.h"
#include "publisher/plugin/Utils.h"
#include "publisher/session/MarovoPlugin.h"
#include "tests/platform/EngineTest.h"

namespace {

using namespace Zephrun;

// Fixture for the publisher layer with a fake Java side that records every call.
class PublisherBridge : public EngineTest {
protected:
    PublisherBridge() {
        Register(JavaObject([this](std::string_view method, std::span<const JavaValue> values) {
            std::string call(method);
            for (const JavaValue& value : values) {
                const auto* text = std::get_if<std::string>(&value);
                call += text ? " '" + *text + "'" : " " + ToText(std::get<int32_t>(value));
            }
            m_calls.push_back(call);
            return JavaValue(m_results[std::string(method)]);
        }));
    }
    ~PublisherBridge() override { Register({}); }

    static void Register(JavaObject object) {
        JavaClass::Register("com.marovoplay.vessaCall.VessaCallImpl", "vessaCall", std::move(object));
    }
    ZNSDK::Listener Recorder(std::string name) {
        return [this, name](const std::string& message) { m_heard += name + ":" + message; };
    }
    // Delivers an SDK message and returns what the listeners received, as "listener:message".
    std::string Receive(std::string message, std::string text) {
        m_engine.PostMessage("ZNSdk", std::move(message), std::move(text));
        RunFrames(1);
        return std::exchange(m_heard, {});
    }

    ZNSDK& m_sdk = ZNSDK::Instance();
    std::vector<std::string> m_calls;
    std::map<std::string, std::string> m_results;
    std::string m_heard;
};

TEST_F(PublisherBridge, StoresListenersButMakesNoJavaCallsBeforeInit) {
    m_results["getConfigKeys"] = "{}";
    m_sdk.SetListener(Recorder("login"), Recorder("logout"), Recorder("error"));
    EXPECT_EQ(m_sdk.getConfigKeys(), "");
    EXPECT_TRUE(m_calls.empty());

    m_sdk.Init();
    Register({});
    m_sdk.Init();
    EXPECT_EQ(m_sdk.getConfigKeys(), "{}");
    EXPECT_EQ(Receive("loginSuccess", "a"), "login:a");
}

TEST_F(PublisherBridge, ForwardsEachMessageToItsListener) {
    m_sdk.Init();
    EXPECT_EQ(Receive("paySuccess", "early"), "");
    m_sdk.setPayListener(Recorder("old"), Recorder("old"), Recorder("old"), Recorder("old"));
    m_sdk.setPayListener(Recorder("paid"), Recorder("failed"), Recorder("cancelled"), Recorder("paying"));
    m_sdk.initAd("1", Recorder("loaded"), Recorder("unloaded"));
    m_sdk.SetAdListener(Recorder("advert"));
    m_sdk.cancelAccountData(Recorder("account"));
    EXPECT_EQ(m_calls, (std::vector<std::string>{"setPayListener", "setPayListener", "initAd '1'",
                                                 "cancelAccountData"}));
    const std::array<const char*, 3> cases[] = {
        {"paySuccess", "a", "paid:a"},
        {"onPayVerifySuccess", "a", "paid:a"},
        {"payFail", "a", "failed:a"},
        {"onPayVerifyFail", "a", "failed:a"},
        {"payCancel", "a", "cancelled:a"},
        {"paying", "a", "paying:a"},
        {"order_id", "123", "paid:123"},
        {"order_id", "", "failed:"},
        {"load_ad_config_success", "a", "loaded:a"},
        {"load_ad_config_fail", "a", "unloaded:a"},
        {"adStatus", "a", "advert:a"},
        {"cancelAccountDataCallback", "a", "account:a"},
        {"pushToken", "a", ""},
    };
    for (const auto& [message, text, expected] : cases)
        EXPECT_EQ(Receive(message, text), expected) << message;
}

TEST_F(PublisherBridge, ReadsTheSessionAtTheFirstLogin) {
    m_results["getConfigKeys"] = R"({"app_id":"7","platform_id":"6"})";
    m_results["getPhoneNotchInfo"] = R"({"brand":"","is_notch_screen":true,"notch_height":80})";
    MarovoPlugin::Instance().Init({}, {}, {});
    EXPECT_EQ(MarovoSDKInit::Instance().Owner().Children().size(), 5u);
    Receive("loginError", "");
    EXPECT_EQ(m_calls.back(), "showLogin") << "nobody else would ask again";

    Receive("onLoginSuccess", R"({"open_id":"player"})");
    EXPECT_EQ(Utils::GetDeviceId(), "player");
    MarovoSDKUtil& session = MarovoSDKUtil::Instance();
    EXPECT_EQ(session.MChannel(), MC::M_oppo);
    EXPECT_TRUE(session.ZNPhoneNotchInfo().Enable);
    EXPECT_EQ(session.ZNPhoneNotchInfo().Notch_Height, 80);

    session.OnExitAction([&] { m_heard += session.HaveExit() ? "own" : "none"; });
    EXPECT_EQ(Receive("isExitWindow", "true"), "own");
    EXPECT_EQ(Receive("isExitWindow", "True"), "none");
}

TEST(PublisherDates, AreRoundedToTheNearestSecond) {
    const std::pair<int64_t, int64_t> cases[] = {{1499, 1}, {1500, 2}, {2500, 2}, {2501, 3}, {-1600, -2}};
    for (const auto& [milliseconds, seconds] : cases)
        EXPECT_EQ(MarovoSDKUtil::ConvertDateTimeToUtc(DateTime::FromUnixMilliseconds(milliseconds)), seconds);
}

} // namespace
