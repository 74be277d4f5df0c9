#include "standins/PublisherStandIn.h"

#include "platform/Errors.h"
#include "platform/files/Files.h"
#include "platform/files/SettingsFile.h"
#include "platform/java/JavaObject.h"
#include "platform/json/JsonTree.h"
#include "platform/log/Console.h"
#include "platform/objects/Engine.h"
#include "platform/objects/Random.h"

#include <algorithm>

namespace Zephrun {
namespace {

using namespace platform;

JsonTree ObjectOf(std::initializer_list<std::pair<const char*, std::string>> members) {
    JsonTree object(JsonTree::Kind::Object);
    for (const auto& [name, value] : members) object.Add(name, JsonTree(value));
    return object;
}

void Send(const char* message, std::string text) {
    Engine::Get().PostMessage("ZNSdk", message, std::move(text));
}

class StandIn {
public:
    JavaValue Answer(std::string_view method) {
        using Member = JavaValue (StandIn::*)();
        static constexpr std::pair<std::string_view, Member> methods[] = {
            {"setLoginListener", &StandIn::Ignore},    {"setPayListener", &StandIn::Ignore},
            {"showLogin", &StandIn::ShowLogin},        {"getConfigKeys", &StandIn::GetConfigKeys},
            {"initAliyunParameter", &StandIn::Ignore}, {"getPhoneNotchInfo", &StandIn::NoNotch},
            {"dispayExit", &StandIn::DispayExit},      {"showTipView", &StandIn::Ignore},
            {"customizeEvent", &StandIn::Ignore},      {"postErrorLog", &StandIn::Ignore}};
        const auto* const found =
            std::ranges::find(methods, method, &std::pair<std::string_view, Member>::first);
        if (found != std::end(methods)) return (this->*found->second)();
        Console::LogError("The publisher's stand-in has no answer to \"" + std::string(method) + "\"");
        return {};
    }

private:
    JavaValue Ignore() { return {}; }
    JavaValue NoNotch() { return std::string("{}"); }

    JavaValue ShowLogin() {
        const bool fails =
            !std::exchange(m_hasAnswered, true) && SettingsFile::Find("publisher.login") == "error";
        if (fails)
            Send("loginError", "");
        else
            Send("onLoginSuccess", ObjectOf({{"open_id", Id()}, {"user_id", Id()}}).Write());
        return {};
    }

    JavaValue GetConfigKeys() {
        return ObjectOf({{"app_id", "10001"},
                         {"app_key", SettingsFile::Find("publisher.appKey").value_or(Key())},
                         {"platform_id", "1"},
                         {"store_name", "desktop"},
                         {"channel_id", "1"},
                         {"distributor_id", "1"}})
            .Write();
    }

    JavaValue DispayExit() {
        Engine::Get().Quit();
        return {};
    }

    std::string Id() { return Identity().substr(0, idSize); }
    std::string Key() { return Identity().substr(idSize); }
    // The player's id and the key of this installation. The id names the save file, so that this one outlives
    // everything that the game may delete.
    const std::string& Identity() {
        if (!m_identity.empty()) return m_identity;
        m_identity = Random::Guid() + Random::Guid();
        std::erase(m_identity, '-');
        const std::string path = Files::DataFolder() + "/publisher-identity";
        try {
            const std::optional<std::string> known = Files::ReadText(path);
            if (known && known->size() == m_identity.size())
                m_identity = *known;
            else
                Files::WriteWhole(path, m_identity, Files::Access::OwnerOnly);
        } catch (const FileError& error) {
            Console::LogError(error.what()); // whoever cannot save may play all the same
        }
        return m_identity;
    }

    static constexpr std::size_t idSize = 32;
    std::string m_identity;
    bool m_hasAnswered = false;
};

} // namespace

void PublisherStandIn::Announce() {
    JavaClass::Announce("com.marovoplay.vessaCall.VessaCallImpl", "vessaCall",
                        JavaObject([standIn = std::make_shared<StandIn>()](std::string_view method,
                                                                           std::span<const JavaValue>) {
                            return standIn->Answer(method);
                        }));
}

void PublisherStandIn::PressBack() { Send("isExitWindow", "false"); }

} // namespace Zephrun
