#include "analytics/pipeline/AnalyticsSettings.h"

#include "platform/files/SettingsFile.h"
#include "publisher/legal/ZephrunLegalPlugin.h"

namespace Zephrun {

AnalyticsSettings::AnalyticsSettings()
    : ServerBaseURL(platform::SettingsFile::Get("analytics.serverAddress")) {}

bool AnalyticsSettings::IsAnalyticsEventsSendingAllowed() const {
    return ZephrunLegalPlugin::NotNull() && ZephrunLegalPlugin::Instance()->AccessGranted();
}

} // namespace Zephrun
