#include "analytics/pipeline/Payload.h"

#include "analytics/SessionTracker.h"
#include "analytics/pipeline/Analytics.h"
#include "core/systems/ProcessManager.h"
#include "core/time/PQTime.h"
#include "core/values/Saturating.h"
#include "platform/device/Device.h"
#include "platform/objects/Time.h"
#include "platform/text/Unicode.h"
#include "profile/PlayerState.h"
#include "profile/ladder/ProgressLadderManager.h"
#include "screens/ladder/XPProgressManager.h"
#include "server/ServerDispatch.h"
#include "shell/VersionIdentifiers.h"
#include "shell/text/PQLanguage.h"
#include "shell/text/PQLanguageState.h"

namespace Zephrun {
namespace {

// "2027-03-03T13:00:00.0000000+01:00"
std::string DeviceTime() {
    const DateTime utc = Time::UtcNow();
    const auto offset = std::chrono::duration_cast<std::chrono::minutes>(DateTime::LocalOffset(utc)).count();
    return Format("{0}{1}{2:D2}:{3:D2}", utc.ToLocal().ToText("yyyy-MM-ddTHH:mm:ss.fffffff"),
                  offset < 0 ? "-" : "+", std::abs(offset) / 60, std::abs(offset) % 60);
}

std::string FirstPlayedDay() {
    const PlayerState* const profile = PlayerState::Instance();
    if (!profile || profile->FirstPlayedDate == DateTime()) return {};
    return profile->FirstPlayedDate.ToText("yyyy-MM-dd");
}

std::string CountryInLowerCase() {
    const PQLanguageState* const language = PQLanguage::State();
    return ToLower(language ? language->CurrentCountry() : PQLanguageState::GetCurrentCountry());
}

// Every event has these values as the first event of the process had them, even if another account has logged
// in since.
struct PayloadCache {
    std::string s_cachedInstallDate = FirstPlayedDay();
    std::string s_cachedCountry = CountryInLowerCase();
    std::string s_cachedAccountID; // empty until the late data of the first event is ready
};

// The level that the pages show.
int32_t ShownLevel() {
    const XPProgressManager* const progress = XPProgressManager::Instance();
    const auto xp = SaturatingCast<int32_t>(progress ? progress->ProgressBarCurrentExperience() : 0.0f);
    return ProgressLadderManager::GetShownLevelForXp(xp);
}

} // namespace

JSONPtr<JSONHashtable> IPayload::Session() const {
    JSONPtr<JSONHashtable> session = JSONHashtable::Create();
    session->Add("account_id", AccountID);
    session->Add("session_id", SessionID);
    session->Add("evtm", EVTM);
    session->Add("client_time", ClientTime);
    session->Add("gid", GID);
    session->Add("client_version", ClientVersion);
    session->Add("event_idx", EventIDX);
    session->Add("environment", Environment);
    session->Add("install_date", InstallDate);
    session->Add("player_level", PlayerLevel);
    return session;
}

JSONPtr<JSONHashtable> IPayload::DeviceInfo() const {
    JSONPtr<JSONHashtable> device = JSONHashtable::Create();
    device->Add("platform", Platform);
    device->Add("country", Country);
    device->Add("language", Language);
    device->Add("device_type", DeviceType);
    return device;
}

IPayload PayloadDataProvider::CreatePayload() {
    const SessionTracker* const sessions = ProcessManager::GetSystemSafe<SessionTracker>();
    const AnalyticsSettings* const settings = Analytics::GetAnalyticsSettings();
    const PayloadCache& cache = Engine::State<PayloadCache>();
    return {
        .SessionID = ToText(sessions ? sessions->SessionID() : 0),
        .EVTM = PQTime::IsTrustedTime() ? PQTime::GetUnixTimestampMilliseconds() : 0,
        .ClientTime = DeviceTime(),
        .GID = settings ? settings->GameID : "",
        .ClientVersion = std::string(VersionIdentifiers::Version),
        .EventIDX = Analytics::GetEventIndex(),
        .Environment = settings ? settings->Environment : "",
        .InstallDate = cache.s_cachedInstallDate,
        .PlayerLevel = ShownLevel(),
        .Platform = std::string(Device::Platform()),
        .Country = cache.s_cachedCountry,
        .Language = std::string(EnumName(PQLanguageState::CurrentLanguage())),
        .DeviceType = Device::Model(),
    };
}

bool PayloadDataProvider::IsPayloadLateDataReady() { return ServerDispatch::SafeLocalPlayerID() > 0; }

void PayloadDataProvider::SetPayloadLateData(IPayload& payload) {
    std::string& account = Engine::State<PayloadCache>().s_cachedAccountID;
    if (account.empty()) account = ToText(ServerDispatch::SafeLocalPlayerID());
    payload.AccountID = account;
}

} // namespace Zephrun
