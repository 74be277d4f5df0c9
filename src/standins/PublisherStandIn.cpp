#include "standins/PublisherStandIn.h"

#include "platform/files/SettingsFile.h"
#include "platform/java/JavaObject.h"
#include "platform/json/JsonTree.h"
#include "platform/log/Console.h"
#include "platform/objects/Engine.h"
#include "platform/window/SystemDialogs.h"
#include "standins/PublisherIdentity.h"

#include <algorithm>

namespace Zephrun {
namespace {

using namespace platform;

// One rewarded advert and one interstitial, valid until the year 2100. "ad_position" is JSON inside a string.
constexpr const char* advertConfiguration =
    R"({"code":0,"message":"success","data":[{"start_time":0,"end_time":4102444800,"ad_position":")"
    R"({\"reward_1\":{\"ad_type\":1,\"channel_ad\":\"r1\",\"sub_type\":1},)"
    R"(\"inter_1\":{\"ad_type\":3,\"channel_ad\":\"i1\",\"sub_type\":1}}"}],)"
    R"("interval_configs":[{"ad_position":"reward_1","interval":5}]})";

JsonTree ObjectOf(std::initializer_list<std::pair<const char*, std::string>> members) {
    JsonTree object(JsonTree::Kind::Object);
    for (const auto& [name, value] : members) object.Add(name, JsonTree(value));
    return object;
}

void Send(const char* message, std::string text) {
    Engine::Get().PostMessage("ZNSdk", message, std::move(text));
}

// Returns nullopt if the setting does not answer the question, so that the player is asked.
std::optional<bool> AnswerFromSetting(std::string_view key) {
    const std::optional<std::string> answer = SettingsFile::Find(key);
    return answer == "yes" || answer == "no" ? std::optional(answer == "yes") : std::nullopt;
}

class StandIn {
public:
    static StandIn& Get() { return Engine::State<StandIn>(); }

    JavaValue Answer(std::string_view method) {
        struct Row {
            std::string_view Method;
            JavaValue (StandIn::*Answer)();
        };
        static constexpr Row rows[] = {
            {"setLoginListener", &StandIn::Ignore},
            {"setPayListener", &StandIn::Ignore},
            {"showLogin", &StandIn::ShowLogin},
            {"getConfigKeys", &StandIn::GetConfigKeys},
            {"initAliyunParameter", &StandIn::Ignore},
            {"getPhoneNotchInfo", &StandIn::NoNotch},
            {"initAd", &StandIn::InitAd},
            {"dispayExit", &StandIn::DispayExit},
            {"showTipView", &StandIn::Ignore},
            {"customizeEvent", &StandIn::Ignore},
            {"postErrorLog", &StandIn::Ignore},
            {"getCaptureCompleted", &StandIn::Ignore},
            // PENDING: MarovoADRewardLogic, MarovoADInterstitialLogic. Their advert calls have no rows.
            // PENDING: MarovoADBannerLogic, MarovoSDKPay. The banner and payment calls have no rows.
            // PENDING: MarovoSDKUtil, SettingsPage. The publisher's pages and the cloud log have no rows.
            // PENDING: MarovoCancelAccountData. The account deletion has no row.
        };
        const Row* const row = std::ranges::find(rows, method, &Row::Method);
        if (row != std::end(rows)) return (this->*row->Answer)();
        Console::LogError("The publisher's stand-in does not implement \"" + std::string(method) + "\"");
        return {};
    }

    void PressBack() const {
        if (m_isLoggedIn) Send("isExitWindow", SettingsFile::Find("publisher.exitWindow").value_or("false"));
    }

    std::string AppKey() { return SettingsFile::Find("publisher.appKey").value_or(Identity().m_key); }

private:
    JavaValue Ignore() { return {}; }
    JavaValue NoNotch() { return std::string("{}"); }

    JavaValue ShowLogin() {
        m_isLoggedIn = std::exchange(m_hasAnswered, true) || SettingsFile::Find("publisher.login") != "error";
        if (m_isLoggedIn)
            Send("onLoginSuccess",
                 ObjectOf({{"open_id", Identity().m_id}, {"user_id", Identity().m_id}}).Write());
        else
            Send("loginError", "");
        return {};
    }

    JavaValue GetConfigKeys() {
        return ObjectOf({{"app_id", "10001"},
                         {"app_key", AppKey()},
                         {"platform_id", "1"},
                         {"store_name", "desktop"},
                         {"channel_id", "1"},
                         {"distributor_id", "1"}})
            .Write();
    }

    JavaValue InitAd() {
        Send("load_ad_config_success", advertConfiguration);
        return {};
    }

    JavaValue DispayExit() {
        const auto leave = [](bool yes) {
            if (yes) Engine::Get().Quit();
        };
        SystemDialogs::Get().Ask({.Title = "退出游戏",
                                  .Text = "确定要退出游戏吗？",
                                  .Yes = "退出",
                                  .No = "取消",
                                  .OnAnswered = leave,
                                  .AutomaticAnswer = AnswerFromSetting("publisher.exit")});
        return {};
    }

    const PublisherIdentity& Identity() {
        if (!m_identity) m_identity = PublisherIdentity::LoadOrCreate();
        return *m_identity;
    }

    std::optional<PublisherIdentity> m_identity;
    bool m_hasAnswered = false;
    bool m_isLoggedIn = false;
};

} // namespace

void PublisherStandIn::Register() {
    StandIn::Get() = {};
    JavaClass::Register("com.marovoplay.vessaCall.VessaCallImpl", "vessaCall",
                        JavaObject([](std::string_view method, std::span<const JavaValue>) {
                            return StandIn::Get().Answer(method);
                        }));
}

void PublisherStandIn::PressBack() { StandIn::Get().PressBack(); }

std::string PublisherStandIn::AppKey() { return StandIn::Get().AppKey(); }

} // namespace Zephrun
