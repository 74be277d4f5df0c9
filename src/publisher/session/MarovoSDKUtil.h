#pragma once

#include "publisher/session/MarovoConfigData.h"
#include "publisher/session/MarovoMoveBehaviourSingleton.h"
#include "publisher/session/ZNPhoneNotchInfo.h"

#include <functional>

namespace Zephrun {

// What the publisher's layer knows of the running session: its configuration, the screen's notch and the
// channel's exit window. Session count, play time, reminders and the publisher's pages join it with the
// payments.
class MarovoSDKUtil : public MarovoMoveBehaviourSingleton<MarovoSDKUtil> {
    REFLECTED
public:
    void InitData() override;

    const Zephrun::MarovoConfigData& MarovoConfigData() const { return m_marovoConfigData; }
    MC MChannel() const { return m_marovoConfigData.MChannel; }
    const Zephrun::ZNPhoneNotchInfo& ZNPhoneNotchInfo() const { return m_znPhoneNotchInfo; }

    // Seconds since 1970: to the nearest one, a half to the even one.
    static int64_t ConvertDateTimeToUtc(DateTime date);

    // Session count and play time are a text that the game's save keeps: handed out whenever it changes, and
    // back at each start.
    void InitMarovoOrder(std::function<void(const std::string&)> /*save*/) {}
    void LoadOrderLocal(const std::string& /*content*/) {}

    // Whether the channel shows an exit dialog of its own.
    bool HaveExit() const { return m_haveExit; }
    // The one callback that runs when the SDK reports a press of the back key.
    void OnExitAction(std::function<void()> action) { BackToExitAction = std::move(action); }
    void DispayExit() const;
    // The SDK's report: "true" when the channel has an exit dialog.
    void ExitGame(const std::string& message);

private:
    bool InitOnces = true;
    bool m_haveExit = false;
    std::function<void()> BackToExitAction;
    Zephrun::MarovoConfigData m_marovoConfigData;
    Zephrun::ZNPhoneNotchInfo m_znPhoneNotchInfo;
};

} // namespace Zephrun
