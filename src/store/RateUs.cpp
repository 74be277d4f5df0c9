#include "store/RateUs.h"

#include "analytics/Telemetry.h"
#include "platform/device/Device.h"
#include "profile/PlayerStateWriter.h"
#include "shell/VersionIdentifiers.h"

namespace Zephrun {

DESCRIBE(RateUs, MonoSingleton<RateUs>, m_storeURL_iTunes, m_storeURL_GooglePlay)

namespace {

void RecordRating(std::string_view version) {
    PlayerStateWriter writer("SetAppRated");
    writer.PlayerState.SetAppRated(std::string(version));
    writer.Dispose();
}

} // namespace

void RateUs::UserRequest_Rate() const {
    Telemetry::A26_RateMeDialogShown("YES");
    RecordRating(VersionIdentifiers::Version);
    Device::OpenLink(StoreURL());
}

void RateUs::UserRequest_DontRate() const {
    Telemetry::A26_RateMeDialogShown("NEVER");
    RecordRating("");
}

void RateUs::UserRequest_RateLater() {
    Telemetry::A26_RateMeDialogShown("NOT NOW");
    m_rateLater = true;
}

} // namespace Zephrun
