#include "standins/PublisherStandIn.h"

#include "platform/Errors.h"
#include "platform/data/Resources.h"
#include "platform/device/Device.h"
#include "platform/files/Files.h"
#include "platform/files/SettingsFile.h"
#include "platform/input/Input.h"
#include "platform/interface/Text.h"
#include "platform/java/JavaObject.h"
#include "platform/json/JsonTree.h"
#include "platform/log/Console.h"
#include "platform/objects/Engine.h"
#include "platform/text/Format.h"
#include "platform/window/SystemDialogs.h"
#include "standins/PublisherIdentity.h"

#include <algorithm>
#include <sstream>

namespace Zephrun {
namespace {

using namespace platform;

// One rewarded advert and one interstitial, valid until the year 2100. "ad_position" is JSON inside a string.
// The intervals are in seconds, and ten minutes lie between two interstitials.
constexpr const char* advertConfiguration =
    R"({"code":0,"message":"success","data":[{"start_time":0,"end_time":4102444800,"ad_position":")"
    R"({\"reward_1\":{\"ad_type\":1,\"channel_ad\":\"r1\",\"sub_type\":1},)"
    R"(\"inter_1\":{\"ad_type\":3,\"channel_ad\":\"i1\",\"sub_type\":1}}"}],)"
    R"("interval_configs":[{"ad_position":"reward_1","interval":5},{"ad_position":"inter_1","interval":600}]})";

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
    const std::string answer = SettingsFile::Get(key);
    return answer == "yes" || answer == "no" ? std::optional(answer == "yes") : std::nullopt;
}

constexpr double advertSeconds = 3;

// The publisher's documents, by the names that the game asks for.
struct Document {
    std::string_view Name;
    std::string_view Title;
    std::string_view File;
};
constexpr Document documents[] = {
    {"app_information", "应用信息", "standins/documents/app_information"},
    {"eula", "用户协议", "standins/documents/eula"},
    {"privacy_policy", "隐私政策", "standins/documents/privacy_policy"},
    {"third_information", "第三方信息清单", "standins/documents/third_information"},
    {"permissions", "权限管理", "standins/documents/permissions"}};

class StandIn {
public:
    using Values = std::span<const JavaValue>;

    static StandIn& Get() { return Engine::State<StandIn>(); }

    JavaValue Answer(std::string_view method, Values values) {
        struct Row {
            std::string_view Method;
            JavaValue (StandIn::*Answer)(Values);
        };
        static constexpr Row rows[] = {
            {"setLoginListener", &StandIn::Ignore},
            {"showLogin", &StandIn::ShowLogin},
            {"getConfigKeys", &StandIn::GetConfigKeys},
            {"initAliyunParameter", &StandIn::Ignore},
            {"getPhoneNotchInfo", &StandIn::NoNotch},
            {"dispayExit", &StandIn::DispayExit},
            {"showTipView", &StandIn::ShowTipView},
            {"initAd", &StandIn::InitAd},
            {"fetchRewardAd", &StandIn::FetchRewardAd},
            {"fetchInterAd", &StandIn::FetchInterAd},
            {"showRewardAd", &StandIn::ShowRewardAd},
            {"showInterAd", &StandIn::ShowInterAd},
            {"setPayListener", &StandIn::RepeatPaidOrders},
            {"launchPay", &StandIn::LaunchPay},
            {"showPrivacyAgreement", &StandIn::ShowPrivacyAgreement},
            {"setPermissionsManagement", &StandIn::ShowPermissions},
            {"goToWeb", &StandIn::GoToWeb},
            {"customizeEvent", &StandIn::Ignore},
            {"postErrorLog", &StandIn::Ignore},
            {"getCaptureCompleted", &StandIn::Ignore},
        };
        const Row* const row = std::ranges::find(rows, method, &Row::Method);
        if (row != std::end(rows)) return (this->*row->Answer)(values);
        Console::LogError("The publisher's stand-in does not implement \"" + std::string(method) + "\"");
        return {};
    }

    void PressBack() const {
        if (m_isLoggedIn) Send("isExitWindow", SettingsFile::Get("publisher.exitWindow"));
    }

    std::string AppKey() {
        std::string key = SettingsFile::Get("publisher.appKey");
        return key.empty() ? Identity().m_key : key;
    }

    static void ForgetPaidOrders() { Files::Delete(PaidOrdersPath()); }

private:
    static std::string Text(const JavaValue& value) {
        const std::string* const text = std::get_if<std::string>(&value);
        return text ? *text : std::string();
    }

    JavaValue Ignore(Values) { return {}; }
    JavaValue NoNotch(Values) { return std::string("{}"); }

    // --- Login and session ---

    JavaValue ShowLogin(Values) {
        m_isLoggedIn = std::exchange(m_hasAnswered, true) || SettingsFile::Get("publisher.login") != "error";
        if (m_isLoggedIn)
            Send("onLoginSuccess",
                 ObjectOf({{"open_id", Identity().m_id}, {"user_id", Identity().m_id}}).Write());
        else
            Send("loginError", "");
        return {};
    }

    JavaValue GetConfigKeys(Values) {
        return ObjectOf({{"app_id", "10001"},
                         {"app_key", AppKey()},
                         {"platform_id", "1"},
                         {"store_name", "desktop"},
                         {"channel_id", "1"},
                         {"distributor_id", "1"}})
            .Write();
    }

    JavaValue DispayExit(Values) {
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

    // The game calls this after each minute of play. A line at the edge of the window asks the player to take
    // a rest once an hour. Half an hour without a touch is a rest, even if the game stays open.
    JavaValue ShowTipView(Values) {
        constexpr int minutesPerHour = 60;
        const TimeSpan lastUse = Input::LastUse();
        const TimeSpan endedPause = lastUse - std::exchange(m_lastUse, lastUse);
        const TimeSpan currentPause = Time::Uptime() - lastUse;
        if (std::max(endedPause, currentPause) > std::chrono::minutes(30)) m_minutesPlayed = 0;
        if (++m_minutesPlayed % minutesPerHour != 0) return {};
        const Object* const resource = Resources::LoadObject("templates/publisher/rest_reminder");
        if (!resource) return {};
        Object& reminder = resource->Copy();
        Scenes::MakePersistent(reminder);
        reminder.GetInSubtree<platform::Text>()->text =
            Format("已经玩了{0}小时，让眼睛休息一会儿吧！", m_minutesPlayed / minutesPerHour);
        constexpr float seconds = 9; // its clip hides it earlier
        Object::Destroy(&reminder, seconds);
        return {};
    }

    // --- Adverts ---

    JavaValue InitAd(Values) {
        const bool hasAdverts = SettingsFile::Get("publisher.advert") != "none";
        Send(hasAdverts ? "load_ad_config_success" : "load_ad_config_fail",
             hasAdverts ? advertConfiguration : "");
        return {};
    }

    static void ReportAdvert(const char* type, const std::string& position, const char* status,
                             bool isComplete) {
        Send("adStatus", ObjectOf({{"ad_status", status},
                                   {"ad_type", type},
                                   {"sub_type", "1"},
                                   {"is_complete", isComplete ? "true" : "false"},
                                   {"ad_position_id", position}})
                             .Write());
    }

    static JavaValue ShowAdvert(const char* type, const std::string& position, const char* text,
                                const char* leave) {
        const auto finish = [type, position](bool isComplete) {
            ReportAdvert(type, position, "adShowSuccess", false);
            ReportAdvert(type, position, "adClose", isComplete);
        };
        SystemDialogs::Get().Ask({.Title = "广告",
                                  .Text = text,
                                  .No = leave,
                                  .OnAnswered = finish,
                                  .AutomaticAnswer = AnswerFromSetting("publisher.advert"),
                                  .Seconds = advertSeconds});
        return {};
    }

    JavaValue FetchRewardAd(Values values) {
        ReportAdvert("reward", Text(values[0]), "adFetchSuccess", false);
        return {};
    }
    JavaValue FetchInterAd(Values values) {
        ReportAdvert("interstitial", Text(values[0]), "adFetchSuccess", false);
        return {};
    }
    JavaValue ShowRewardAd(Values values) {
        return ShowAdvert("reward", Text(values[0]), "这里是一段示例广告。\n看到最后，就能得到奖励。",
                          "放弃奖励");
    }
    JavaValue ShowInterAd(Values values) {
        return ShowAdvert("interstitial", Text(values[0]), "这里是一段示例广告，马上就结束。", "关闭");
    }

    // --- Payments ---

    static std::string PaidOrdersPath() { return Files::DataFolder() + "/publisher-paid-orders"; }

    // The last paid orders, one per line. An older one has certainly reached the game.
    static std::vector<std::string> PaidOrders() {
        std::vector<std::string> orders;
        try {
            std::istringstream lines(Files::ReadText(PaidOrdersPath()).value_or(""));
            for (std::string order; std::getline(lines, order);) orders.push_back(order);
        } catch (const FileError& error) {
            Console::LogError(error.what());
        }
        return orders;
    }

    static void KeepPaidOrder(const std::string& order) {
        constexpr std::size_t maxOrders = 4;
        std::vector<std::string> orders = PaidOrders();
        orders.push_back(order);
        std::string lines;
        for (const std::string& kept : std::span(orders).last(std::min(orders.size(), maxOrders)))
            lines += kept + "\n";
        try {
            Files::WriteWhole(PaidOrdersPath(), lines);
        } catch (const FileError& error) {
            Console::LogError(error.what());
        }
    }

    // The game may have been killed before it granted what was paid for. It ignores an order that it has
    // granted.
    JavaValue RepeatPaidOrders(Values) {
        for (std::string& order : PaidOrders()) Send("paySuccess", std::move(order));
        return {};
    }

    JavaValue LaunchPay(Values values) {
        const int32_t amount = std::get<int32_t>(values[3]);
        const std::string order = ObjectOf({{"code", "0"},
                                            {"cp_order_id", Text(values[1])},
                                            {"message", ""},
                                            {"iap_id", Text(values[0])},
                                            {"realAmount", ToText(amount)},
                                            {"paying", "false"}})
                                      .Write();
        const std::string answer = SettingsFile::Get("publisher.payment");
        if (answer == "fail") Send("payFail", order);
        if (answer == "fail" || answer == "silent") return {};
        const auto finish = [order](bool isPaid) {
            if (isPaid) KeepPaidOrder(order);
            Send(isPaid ? "paySuccess" : "payCancel", order);
        };
        constexpr double fenPerYuan = 100;
        SystemDialogs::Get().Ask(
            {.Title = Text(values[13]),
             .Text = Format("价格：{0}元\n这是演示支付，不会真的扣款。", amount / fenPerYuan),
             .Yes = "支付",
             .No = "取消",
             .OnAnswered = finish,
             .AutomaticAnswer = AnswerFromSetting("publisher.payment")});
        return {};
    }

    // --- Pages ---

    JavaValue ShowPrivacyAgreement(Values values) { return ShowDocument(Text(values[0])); }
    JavaValue ShowPermissions(Values) { return ShowDocument("permissions"); }

    static JavaValue ShowDocument(std::string_view name) {
        const Document* const document = std::ranges::find(documents, name, &Document::Name);
        if (document == std::end(documents)) return {};
        SystemDialogs::Get().Ask({.Title = std::string(document->Title),
                                  .Text = Resources::LoadText(document->File).value_or(""),
                                  .Yes = "知道了",
                                  .OnAnswered = [](bool) {},
                                  .IsPage = true});
        return {};
    }

    JavaValue GoToWeb(Values values) {
        Device::OpenLink(Text(values[0]));
        return {};
    }

    const PublisherIdentity& Identity() {
        if (!m_identity) m_identity = PublisherIdentity::LoadOrCreate();
        return *m_identity;
    }

    std::optional<PublisherIdentity> m_identity;
    int m_minutesPlayed = 0; // since the last rest
    TimeSpan m_lastUse{};    // of the game's input, in the last of these minutes
    bool m_hasAnswered = false;
    bool m_isLoggedIn = false;
};

} // namespace

void PublisherStandIn::Register() {
    StandIn::Get() = {};
    JavaClass::Register("com.marovoplay.vessaCall.VessaCallImpl", "vessaCall",
                        JavaObject([](std::string_view method, std::span<const JavaValue> values) {
                            return StandIn::Get().Answer(method, values);
                        }));
}

void PublisherStandIn::PressBack() { StandIn::Get().PressBack(); }

void PublisherStandIn::ForgetPaidOrders() { StandIn::ForgetPaidOrders(); }

std::string PublisherStandIn::AppKey() { return StandIn::Get().AppKey(); }

} // namespace Zephrun
