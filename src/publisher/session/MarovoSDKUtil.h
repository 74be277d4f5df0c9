#pragma once

#include "publisher/session/MarovoConfigData.h"
#include "publisher/session/MarovoMoveBehaviourSingleton.h"
#include "publisher/session/ZNPhoneNotchInfo.h"

#include <functional>

namespace Zephrun {

// The publisher layer's data about the running session: its configuration, the screen's notch and the
// channel's exit dialog.
// PENDING: MarovoSDKUtil. The session count, the play time and the play-time reminder are missing.
// PENDING: MarovoSDKUtil, SettingsPage. The calls that open the publisher's pages are missing.
// PENDING: MarovoSDKUtil, MarovoSDKEvent. The calls that send events and cloud logs are missing.
// PENDING: MarovoCancelAccountData. The account deletion request is missing.
class MarovoSDKUtil : public MarovoMoveBehaviourSingleton<MarovoSDKUtil> {
    REFLECTED
public:
    void InitData() override;

    const Zephrun::MarovoConfigData& MarovoConfigData() const { return m_marovoConfigData; }
    MC MChannel() const { return m_marovoConfigData.MChannel; }
    const Zephrun::ZNPhoneNotchInfo& ZNPhoneNotchInfo() const { return m_znPhoneNotchInfo; }

    // Returns Unix time, rounded to the nearest second (ties to even).
    static int64_t ConvertDateTimeToUtc(DateTime date);

    // The session count and play time are stored as one string in the game's save. `save` receives the string
    // whenever it changes, and LoadOrderLocal restores it at startup.
    // PENDING: MarovoSDKUtil. Drops the callback.
    void InitMarovoOrder(std::function<void(const std::string&)> /*save*/) {}
    // PENDING: MarovoSDKUtil. Restores nothing and counts no session.
    void LoadOrderLocal(const std::string& /*content*/) {}

    // Whether the sales channel shows its own exit dialog.
    bool HaveExit() const { return m_haveExit; }
    // Sets the single callback that runs when the SDK reports a press of the back key.
    void OnExitAction(std::function<void()> action) { BackToExitAction = std::move(action); }
    void DispayExit() const;
    // Handles the SDK's back key report. The message is "true" if the channel has its own exit dialog.
    void ExitGame(const std::string& message);

private:
    bool InitOnces = true;
    bool m_haveExit = false;
    std::function<void()> BackToExitAction;
    Zephrun::MarovoConfigData m_marovoConfigData;
    Zephrun::ZNPhoneNotchInfo m_znPhoneNotchInfo;
};

} // namespace Zephrun
