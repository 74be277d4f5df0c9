#include "platform/drawing/pictures/Pixels.h"
#include "platform/files/Files.h"
#include "platform/text/Format.h"
#include "platform/window/Screen.h"
#include "publisher/bridge/ZNSDK.h"
#include "publisher/bridge/ZNSDKBehaviour.h"
#include "publisher/plugin/Utils.h"
#include "publisher/session/MarovoPlugin.h"
#include "tests/TestFolder.h"
#include "tests/TimeZone.h"
#include "tests/platform/EngineTest.h"

#include <filesystem>

namespace {

using namespace Zephrun;

class SessionListener : public Component {
    REFLECTED
public:
    void OnExit() {
        ++m_exits;
        MarovoSDKUtil::Instance().UnRegisterExitAction({this, &SessionListener::OnExit});
    }
    void OnConfiguration() { m_channel = MarovoSDKUtil::Instance().MChannel(); }
    int m_exits = 0;
    MC m_channel = MC::M_normal;
};
DESCRIBE(SessionListener, Component)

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

    void LogIn() {
        MarovoPlugin::Instance().Init({}, {}, {});
        Receive("onLoginSuccess", R"({"open_id":"player-7f"})");
        m_calls.clear();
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
    m_sdk.setPayListener(Recorder("old"), Recorder("old"), Recorder("cancelled"), Recorder("paying"));
    m_sdk.SetPayVerifyListener(Recorder("paid"), Recorder("failed")); // leaves the other two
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
    m_results["getConfigKeys"] = R"({"app_id":"7","platform_id":"6","channel_id":"9"})";
    m_results["getPhoneNotchInfo"] = R"({"brand":"","is_notch_screen":true,"notch_height":80})";
    MarovoPlugin::Instance().Init({}, {}, {});
    EXPECT_EQ(MarovoSDKInit::Instance().Owner().Children().size(), 5u);
    MarovoSDKUtil& session = MarovoSDKUtil::Instance();
    auto& first = Object::Make("first").Add<SessionListener>();
    auto& second = Object::Make("second").Add<SessionListener>();
    for (SessionListener* listener : {&first, &second})
        session.AddMarovoConfigDataAction({listener, &SessionListener::OnConfiguration});
    session.RemovedMarovoConfigDataAction({&second, &SessionListener::OnConfiguration});
    Receive("loginError", "");
    EXPECT_EQ(m_calls.back(), "showLogin") << "nobody else would ask again";

    Receive("onLoginSuccess", R"({"open_id":"player"})");
    EXPECT_EQ(Utils::GetDeviceId(), "player");
    const MarovoSDKCryption& cipher = MarovoSDKCryption::Instance();
    EXPECT_EQ(cipher.Key(), "player79") << "without a settings file";
    EXPECT_EQ(cipher.Encrypt("跑得快"), "跑得快");
    EXPECT_EQ(first.m_channel, MC::M_oppo);
    EXPECT_EQ(second.m_channel, MC::M_normal);
    EXPECT_TRUE(session.ZNPhoneNotchInfo().Enable);
    EXPECT_EQ(session.ZNPhoneNotchInfo().Notch_Height, 80);

    session.RegisterExitAction({&first, &SessionListener::OnExit});
    session.OnExitAction({&second, &SessionListener::OnExit});
    Receive("isExitWindow", "true");
    EXPECT_TRUE(session.HaveExit());
    EXPECT_EQ(std::pair(first.m_exits, second.m_exits), std::pair(0, 1));
    for (SessionListener* listener : {&first, &second})
        session.RegisterExitAction({listener, &SessionListener::OnExit});
    Receive("isExitWindow", "True");
    EXPECT_FALSE(session.HaveExit());
    EXPECT_EQ(std::pair(first.m_exits, second.m_exits), std::pair(1, 2));
}

TEST_F(PublisherBridge, SendsEventsInThePublishersFormat) {
    LogIn();
    MarovoSDKEvent& events = MarovoSDKEvent::Instance();
    events.SendEventData(133, MarovoMainEventData(events.GetMarovoEventData()));
    EXPECT_TRUE(m_calls.empty()) << "no profile is loaded yet";

    events.CreateEventData(1772000000);
    events.UpdateEventCurrencybalanceinfo(*JsonTree::Parse(R"([{"id":1,"num":250},{"id":2,"num":10}])"));
    events.UpdateRoleLevel(5);
    events.UpdateHistoryRechargel(600);
    EXPECT_TRUE(events.GetMarovoEventData().Json().starts_with(
        R"({"event_id":0,"server_id":1,"role_id":"player-7f",)"));
    events.SendEventData(133, MarovoMainEventData(events.GetMarovoEventData()));
    MarovoTaskFinishEventData finish(events.GetMarovoEventData());
    finish.task_name = "Free\"Run\"";
    finish.step_id = 2;
    finish.task_used_time = 61;
    finish.task_status = 1;
    finish.task_type = 3;
    events.SendEventData(138, finish);

    const std::string player =
        R"("server_id":"1", "role_id":"player-7f", "role_name":"player-7f", "role_create_time":"1772000000", )"
        R"("role_level":"5", "party_id":"0", "vip_level":"0", "vip_remain":"0", "svip_remain":"0", )"
        R"("history_recharge":"600", "currency_balance_info":[ {"id":"1", "num":"250"}, {"id":"2", "num":"10"} ], )"
        R"("vip_type":"0")";
    EXPECT_EQ(m_calls, (std::vector<std::string>{
                           R"(customizeEvent 133 '{"event_id":"133", )" + player + "}'",
                           R"(customizeEvent 138 '{"event_id":"138", )" + player +
                               R"(, "task_id":"0", "task_name":"Free\"Run\"", "step_id":"2", )"
                               R"("task_used_time":"61", "task_status":"1", "task_type":"3"}')"}));
}

TEST_F(PublisherBridge, DatesTheRecordOfTheCloudLog) {
    const DateTime noon(std::chrono::year(2027) / 3 / 9, std::chrono::hours(12), DateTime::Kind::Utc);
    Time::SetWallClock(noon);
    const TimeZone zone("UTC");
    MarovoSDKEvent& events = MarovoSDKEvent::Instance();
    events.ZNSendEvent("opened", {});
    EXPECT_EQ(events.MarovoAliyunEventData().event_date, "") << "before the login";
    LogIn();
    events.ZNSendEvent("opened", {});
    EXPECT_EQ(events.MarovoAliyunEventData().event_date, "3-9-2027");
    EXPECT_EQ(events.MarovoAliyunEventData().event_time, "3-9-2027 12:00:00 PM");
    Time::SetWallClock({});
}

TEST_F(PublisherBridge, CountsSessionsAndPlayTime) {
    LogIn();
    std::string stored;
    MarovoSDKUtil& session = MarovoSDKUtil::Instance();
    session.InitMarovoOrder([&](const std::string& text) { stored = text; });
    EXPECT_FALSE(session.InitSession());
    session.LoadOrderLocal(R"({"Session":"0", "GameTime":"12.5"})");
    EXPECT_EQ(stored, R"({"Session":"1", "GameTime":"12.5"})");
    EXPECT_TRUE(session.InitSession());
    session.LoadOrderLocal(stored);
    EXPECT_EQ(session.Session(), 1) << "a second load is not a second session";

    RunFrames(620, 0.1);
    EXPECT_EQ(stored, R"({"Session":"1", "GameTime":"72.5"})");
    EXPECT_EQ(std::ranges::count(m_calls, "showTipView"), 1);
    Time::SetScale(0);
    RunFrames(620, 0.1);
    EXPECT_EQ(session.GameTime(), 72.5f);
}

TEST_F(PublisherBridge, PostsErrorsOnceAndWithoutTheOpenId) {
    LogIn();
    const auto post = [this](Console::Kind kind, const std::string& text) {
        m_calls.clear();
        ZNSDKBehaviour::Instance()->HandleMessage(text, "stack", kind);
        return m_calls.empty() ? std::string() : m_calls[0];
    };
    using enum Console::Kind;
    const std::string line = "postErrorLog 'Error: a\nstack trace: stack'";
    EXPECT_EQ(post(Error, "a"), line);
    EXPECT_EQ(post(Error, "a"), "");
    EXPECT_EQ(post(Warning, "a"), "");
    EXPECT_EQ(post(Error, "a"), line);
    EXPECT_EQ(post(Exception, "a"), "postErrorLog 'nException: a\nstack trace: stack'");
    EXPECT_EQ(post(Assertion, "a"), "postErrorLog 'Assert: a\nstack trace: stack'");
    m_calls.clear();
    Console::LogError("cannot read /data/player-7fsave");
    EXPECT_EQ(TakeErrors().size(), 1u);
    EXPECT_TRUE(m_calls.at(0).starts_with("postErrorLog 'Error: cannot read /data/<account>save\n"));

    const std::size_t overhead = line.size() - 1, limit = 10240 + std::string_view("postErrorLog ''").size();
    const std::string longest(limit - overhead, 'x');
    EXPECT_TRUE(post(Error, longest).ends_with("stack'"));
    EXPECT_TRUE(post(Error, longest + "x").ends_with("stac'"));
    EXPECT_TRUE(post(Error, std::string(10232, 'x') + "风").ends_with("x\uFFFD'"));
}

TEST_F(PublisherBridge, WritesScreenshotsOnlyToTheSharedStorage) {
    const TestFolder device;
    std::filesystem::create_directories(device / "storage/Android/data");
    std::filesystem::create_symlink(device.Path(), device / "storage/link");
    Files::SetDataFolder(device / "storage/Android/data");
    Screen::SetCapture([] { return Pixels(glm::ivec2(2)); });
    LogIn();
    for (const char* path : {"shot.png", "../shot.png", "link/shot.png", "shot.xml", ""}) {
        Receive("getCapture", path);
        RunFrames(1);
    }
    EXPECT_EQ(m_calls, std::vector{"getCaptureCompleted '" + device / "storage/shot.png" + "'"});
    EXPECT_TRUE(std::filesystem::exists(device / "storage/shot.png"));
    EXPECT_FALSE(std::filesystem::exists(device / "shot.png"));
    Files::SetDataFolder({});
}

TEST(PublisherDates, AreRoundedToTheNearestSecond) {
    const std::pair<int64_t, int64_t> cases[] = {{1499, 1}, {1500, 2}, {2500, 2}, {2501, 3}, {-1600, -2}};
    for (const auto& [milliseconds, seconds] : cases)
        EXPECT_EQ(MarovoSDKUtil::ConvertDateTimeToUtc(DateTime::FromUnixMilliseconds(milliseconds)), seconds);
}

} // namespace
