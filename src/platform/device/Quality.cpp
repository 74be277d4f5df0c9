/*
 * Keeps the current graphics level as a pointer into a fixed table, and reads the detail limit
 * from the settings at each call.
 */
#include "platform/device/Quality.h"

#include "platform/files/SettingsFile.h"
#include "platform/text/Parse.h"

#include <algorithm>
#include <array>

namespace platform {
namespace {

struct QualityLevel {
    std::string_view Name;
    int MsaaSamples;
};

constexpr std::array<QualityLevel, 3> levels{{{"MobileHi", 4}, {"MobileMed", 1}, {"MobileLo", 1}}};

// Never null: SetLevel moves it only to another entry of the table.
const QualityLevel* s_level = &levels[0];

} // namespace

std::string_view Quality::Level() { return s_level->Name; }
int Quality::MsaaSamples() { return s_level->MsaaSamples; }

int Quality::DetailLimit() {
    return ParseNumber<int32_t>(SettingsFile::Get("device.detailLimit")).value_or(0);
}

void Quality::SetLevel(std::string_view name) {
    const auto found = std::ranges::find(levels, name, &QualityLevel::Name);
    if (found != levels.end()) s_level = &*found;
}

} // namespace platform
