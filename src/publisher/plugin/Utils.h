#pragma once

#include "platform/device/Device.h"
#include "publisher/session/MarovoSDKInit.h"

namespace Zephrun {

// Device information for other subsystems. In this edition most values are constant.
class Utils {
public:
    // Returns the player's id from the publisher, or the device's own id before login.
    static std::string GetDeviceId() {
        const std::string& openId = MarovoSDKInit::Instance().Open_id;
        return openId.empty() ? Device::Id() : openId;
    }
    static std::string GetDeviceIdBackup() { return GetDeviceId(); }
    // The id is the player's only credential, so a screenshot, a mail or a log must not give it away.
    static std::string Masked(const std::string& id) {
        constexpr std::size_t visible = 4;
        if (id.size() <= 2 * visible) return std::string(id.size(), '*');
        return id.substr(0, visible) + "****" + id.substr(id.size() - visible);
    }
    static std::string_view GetDeviceLocale() { return "en_US"; }
    static std::string_view GetDeviceLanguageCode() { return "en"; }
    static const std::string& GetDeviceOS() { return Device::OperatingSystem(); }
    static std::string_view GetClientCode() { return "0,0"; }
    static bool IsDeviceAdIdReady() { return true; }
    static bool AreNotificationsEnabled() { return true; }
    static bool IsPushNotificationTokenAvailable() { return false; }
    static std::string_view GetPushNotificationToken() { return {}; }
    static void OpenAppSettings() {}
    static void Init() {}
};

} // namespace Zephrun
