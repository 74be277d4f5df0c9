#include "publisher/session/MarovoSDKUtil.h"

#include "platform/files/SettingsFile.h"
#include "platform/text/Format.h"
#include "platform/text/Parse.h"
#include "publisher/bridge/ZNSDK.h"
#include "publisher/bridge/ZNUtil.h"

namespace Zephrun {

DESCRIBE(MarovoSDKUtil, MarovoMoveBehaviourSingleton<MarovoSDKUtil>)

namespace {

constexpr float gameTimeStep = 5;      // seconds
constexpr float reminderInterval = 60; // seconds

// Calls a copy, because a listener may change the list.
void RunAll(FastAction<> actions) { actions.Invoke(); }

} // namespace

void MarovoSDKUtil::InitData() {
    if (!std::exchange(InitOnces, false)) return;
    ZNSDK& sdk = ZNSDK::Instance();
    if (const auto keys = ZNUtil::JSONParse(sdk.getConfigKeys())) m_marovoConfigData.Read(*keys);
    RunAll(MarovoConfigDataUpdata);
    StartCloudLog();
    sdk.setExitWindowListen([](const std::string& message) { Instance().ExitGame(message); });
    AntiAddiction = true;
    if (const auto notch = ZNUtil::JSONParse(sdk.getPhoneNotchInfo())) m_znPhoneNotchInfo.Read(*notch);
}

void MarovoSDKUtil::StartCloudLog() {
    AppKeyValue += m_marovoConfigData.app_id;
    const std::string keyId = SettingsFile::Get("cloudLog.accessKeyId");
    const std::string secret = SettingsFile::Get("cloudLog.accessKeySecret");
    if (!keyId.empty() && !secret.empty())
        ZNSDK::Instance().initAliyunParameter(SettingsFile::Get("cloudLog.endpoint"), keyId, secret);
}

int64_t MarovoSDKUtil::ConvertDateTimeToUtc(DateTime date) {
    return std::chrono::round<std::chrono::seconds>(date.ToUtc() - DateTime::FromUnixMilliseconds(0)).count();
}

void MarovoSDKUtil::OnFrame() {
    if (InitOnces) return;
    UpdataGameTime();
    UpdataAntiAddiction();
}

// --- Sessions and play time ---

void MarovoSDKUtil::InitMarovoOrder(std::function<void(const std::string&)> save) {
    OnSaveMarovoData = std::move(save);
    m_Session = 0;
    m_GameTime = 0;
}

void MarovoSDKUtil::LoadOrderLocal(const std::string& content) {
    if (!OnSaveMarovoData) return;
    LoadOrderPayData(content);
    if (std::exchange(LoadFirstRun, false)) AddSession();
}

void MarovoSDKUtil::LoadOrderPayData(const std::string& content) {
    if (content.empty()) {
        m_Session = 0;
        m_GameTime = 0;
        return;
    }
    const std::optional<JsonTree> stored = ZNUtil::JSONParse(content);
    if (!stored) return;
    if (stored->Find("Session")) m_Session = ParseNumber<int32_t>(stored->Text("Session")).value_or(0);
    if (stored->Find("GameTime")) m_GameTime = ParseNumber<float>(stored->Text("GameTime")).value_or(0);
}

void MarovoSDKUtil::SetSession(int32_t session) {
    m_Session = session;
    OnSaveMarovoOrderid();
}

void MarovoSDKUtil::SetGameTime(float seconds) {
    m_GameTime = seconds;
    OnSaveMarovoOrderid();
}

void MarovoSDKUtil::AddSession() {
    m_initSession = true;
    SetSession(m_Session + 1);
}

// Runs every 5 s of play, so it writes the JSON into a kept buffer instead of building a tree.
void MarovoSDKUtil::OnSaveMarovoOrderid() {
    if (!OnSaveMarovoData) return;
    m_sessionText.reserve(64);
    m_sessionText.assign(R"({"Session":")").append(ToText(m_Session)).append(R"(", "GameTime":")");
    m_sessionText.append(ToText(m_GameTime, "R")).append(R"("})");
    OnSaveMarovoData(m_sessionText);
}

void MarovoSDKUtil::UpdataGameTime() {
    m_TempTime += Time::Delta();
    if (m_TempTime < gameTimeStep) return;
    m_TempTime -= gameTimeStep;
    SetGameTime(m_GameTime + gameTimeStep);
}

// --- The anti-addiction reminder ---

void MarovoSDKUtil::UpdataAntiAddiction() {
    if (!AntiAddiction) return;
    CurrentTime -= Time::Delta();
    if (CurrentTime > 0) return;
    CurrentTime += reminderInterval;
    ShowAntiAddiction();
}

void MarovoSDKUtil::ShowAntiAddiction() const { ZNSDK::Instance().showTipView(); }

// --- The back key ---

void MarovoSDKUtil::DispayExit() const { ZNSDK::Instance().DispayExit(); }

void MarovoSDKUtil::ExitGame(const std::string& message) {
    m_haveExit = message == "true";
    RunAll(BackToExitAction);
}

// --- The publisher's pages ---

void MarovoSDKUtil::ShowPrivacyAgreement(std::string_view privacyName) const {
    ZNSDK::Instance().showPrivacyAgreement(privacyName);
}

void MarovoSDKUtil::OpenSetPermissionsManagement() const { ZNSDK::Instance().setPermissionsManagement(); }

void MarovoSDKUtil::GoToWebDialog(std::string_view address, int32_t ratio) const {
    ZNSDK::Instance().goToWeb(address, ratio);
}

void MarovoSDKUtil::OppoLeisure() const {
    if (MChannel() == MC::M_oppo) ZNSDK::Instance().oppoLeisure();
}

// --- Events and logs ---

void MarovoSDKUtil::CustomizeEvent(int32_t eventId, std::string_view json) const {
    ZNSDK::Instance().customizeEvent(eventId, json);
}

void MarovoSDKUtil::ZNSendAliyun(std::string_view eventId, std::string_view json) const {
    const std::string project = SettingsFile::Get("cloudLog.project");
    const std::string source = SettingsFile::Get("cloudLog.source");
    ZNSDK::Instance().sendAliyun(project, AppKeyValue, eventId, source, json);
}

} // namespace Zephrun
