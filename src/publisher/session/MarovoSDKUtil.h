#pragma once

#include "core/events/FastAction.h"
#include "publisher/session/MarovoCancelAccountData.h"
#include "publisher/session/MarovoConfigData.h"
#include "publisher/session/MarovoMoveBehaviourSingleton.h"
#include "publisher/session/ZNPhoneNotchInfo.h"

#include <functional>

namespace Zephrun {

// The publisher layer's data about the running session: its configuration, the count of sessions, the play
// time, the screen's notch and the channel's exit dialog. It also opens the publisher's own pages.
class MarovoSDKUtil : public MarovoMoveBehaviourSingleton<MarovoSDKUtil> {
    REFLECTED
public:
    using Action = FastAction<>::Listener;

    void InitData() override;

    const Zephrun::MarovoConfigData& MarovoConfigData() const { return m_marovoConfigData; }
    MC MChannel() const { return m_marovoConfigData.MChannel; }
    // These run after the configuration was read.
    void AddMarovoConfigDataAction(const Action& action) { MarovoConfigDataUpdata += action; }
    void RemovedMarovoConfigDataAction(const Action& action) { MarovoConfigDataUpdata -= action; }
    const Zephrun::ZNPhoneNotchInfo& ZNPhoneNotchInfo() const { return m_znPhoneNotchInfo; }
    Zephrun::MarovoCancelAccountData& MarovoCancelAccountData() { return m_cancelAccountData; }

    // Returns Unix time, rounded to the nearest second (ties to even).
    static int64_t ConvertDateTimeToUtc(DateTime date);

    // --- Sessions and play time ---

    // The session count and play time are stored as one string in the game's save. `save` receives the string
    // whenever it changes, and LoadOrderLocal restores it at startup.
    void InitMarovoOrder(std::function<void(const std::string&)> save);
    void LoadOrderLocal(const std::string& content);
    int32_t Session() const { return m_Session; }
    void SetSession(int32_t session);
    float GameTime() const { return m_GameTime; } // seconds over all sessions, in steps of 5
    void SetGameTime(float seconds);
    void AddSession();
    // Whether this session has been counted. The first one on a device never is.
    bool InitSession() const { return m_initSession; }

    // --- The anti-addiction reminder ---

    void SetAntiAddiction(bool isOn) { AntiAddiction = isOn; }
    void ShowAntiAddiction() const;

    // --- The back key ---

    // Whether the sales channel shows its own exit dialog.
    bool HaveExit() const { return m_haveExit; }
    // These run when the SDK reports a press of the back key. OnExitAction removes all others.
    void OnExitAction(const Action& action) {
        BackToExitAction = {};
        BackToExitAction += action;
    }
    void RegisterExitAction(const Action& action) { BackToExitAction += action; }
    void UnRegisterExitAction(const Action& action) { BackToExitAction -= action; }
    void DispayExit() const;
    // Handles the SDK's back key report. The message is "true" if the channel has its own exit dialog.
    void ExitGame(const std::string& message);

    // --- The publisher's pages ---

    // The names are "app_information", "eula", "privacy_policy" and "third_information".
    void ShowPrivacyAgreement(std::string_view privacyName) const;
    void OpenSetPermissionsManagement() const;
    void GoToWebDialog(std::string_view address, int32_t ratio) const;
    void OppoLeisure() const; // only that channel has it
    void CancelAccountData(Zephrun::MarovoCancelAccountData::ResultAction callback) {
        m_cancelAccountData.CancelAccountData(std::move(callback));
    }

    // --- Events and logs ---

    void CustomizeEvent(int32_t eventId, std::string_view json) const;
    void AdCustomizeEvent(int32_t eventId, std::string_view json) const { CustomizeEvent(eventId, json); }
    void ZNSendAliyun(std::string_view eventId, std::string_view json) const;

protected:
    void OnFrame() override;

private:
    void StartCloudLog();
    void UpdataGameTime();
    void UpdataAntiAddiction();
    void LoadOrderPayData(const std::string& content);
    void OnSaveMarovoOrderid();

    bool InitOnces = true;
    Zephrun::MarovoConfigData m_marovoConfigData;
    FastAction<> MarovoConfigDataUpdata;
    Zephrun::ZNPhoneNotchInfo m_znPhoneNotchInfo;
    Zephrun::MarovoCancelAccountData m_cancelAccountData;

    int32_t m_Session = 0;
    float m_GameTime = 0;
    float m_TempTime = 0;     // seconds that GameTime does not include yet
    bool LoadFirstRun = true; // the next restored string counts a new session
    bool m_initSession = false;
    std::function<void(const std::string&)> OnSaveMarovoData;
    std::string m_sessionText; // kept for its memory

    bool AntiAddiction = false;
    float CurrentTime = 60; // seconds until the next reminder

    bool m_haveExit = false;
    FastAction<> BackToExitAction;

    std::string AppKeyValue = "app-"; // the name of the log store
};

} // namespace Zephrun
