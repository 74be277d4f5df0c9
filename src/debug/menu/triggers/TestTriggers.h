#pragma once

#include "debug/menu/DebugButton.h"
#include "store/notifications/NotificationManager.h"

namespace Zephrun {

// The buttons of the page "debug_popups", which make other subsystems act at once.

// --- Errors ---

// Reports an error to the crash reporters.
class DebugTriggerError : public Component {
    REFLECTED
public:
    void Click();

protected:
    void OnEnable() override;
    void OnDisable() override;
};

// Has no effect on a device without a native log.
class DebugTestNativeLogError : public DebugButton {
    REFLECTED
public:
    void Click() override;
};

// Has no effect in this edition.
class DebugTestCrashReport : public DebugButton {
    REFLECTED
public:
    void Click() override {}
};

// Activates an object that crashes.
class DebugCrash : public DebugButton {
    REFLECTED
public:
    void Click() override;

private:
    Ref<Object> m_crasher;
};

// Throws once its object is active, as a fault in the game's code would. It deactivates the object before.
class UncaughtException : public Component {
    REFLECTED
protected:
    void OnFrame() override;
};

// --- Adverts and notifications ---

class DebugShowAdHandler : public DebugButton {
    REFLECTED
public:
    enum class AdType : int32_t { Interstitial = 0, RewardedVideo = 1 };

    void Click() override;

private:
    AdType m_adType = AdType::Interstitial;
};

// Schedules a reminder that opens the sprite drop.
class TriggerNotificationDebugHandler : public DebugButton {
    REFLECTED
public:
    void Click() override;

private:
    Routine ScheduleOnceAnswered();

    NotificationManager::NotificationType m_notificationType =
        NotificationManager::NotificationType::TicketsRefilled;
};

// Sends a message to the devices of two groups of players.
class TriggerPushNotificationDebugHandler : public DebugButton {
    REFLECTED
public:
    void Click() override;

private:
    std::vector<int32_t> m_targetIds0{10000002};
    std::vector<int32_t> m_targetIds1{10000003};
    std::string m_message;
    std::string m_launch;
};

// --- Dialogs ---

// Announces a sample of each kind of reward of the XP ladder.
class LaunchLevelUpRewardInterstitial : public DebugButton {
    REFLECTED
public:
    const std::string& ButtonText() const { return m_buttonText; }
    void Click() override;

private:
    std::string m_buttonText = "Launch LevelUp Reward Interstitial";
};

} // namespace Zephrun
