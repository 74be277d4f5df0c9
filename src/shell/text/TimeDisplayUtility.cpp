#include "shell/text/TimeDisplayUtility.h"

#include "platform/text/Format.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLanguage.h"

namespace Zephrun {
namespace {

using Id = LanguageStringIdentifier;

std::string FormatCountdown(platform::TimeSpan span, Id oneDay, Id underOneDay, Id days) {
    const int64_t seconds = std::chrono::duration_cast<std::chrono::seconds>(span).count();
    const int64_t wholeDays = seconds / 86400, hours = seconds / 3600 % 24, minutes = seconds / 60 % 60;
    if (wholeDays >= 2) {
        return platform::Format(PQLanguage::GetText(days), wholeDays, hours, minutes, seconds % 60);
    }
    const Id format = wholeDays == 1 ? oneDay : underOneDay;
    return platform::Format(PQLanguage::GetText(format), hours, minutes, seconds % 60);
}

} // namespace

std::string TimeDisplayUtility::FormatTimeRemaining(platform::TimeSpan span) {
    return FormatCountdown(span, Id::LABEL_1DAY_LEFT, Id::LABEL_TIME_LEFT, Id::LABEL_DAYS_LEFT);
}

std::string TimeDisplayUtility::FormatTimeRemainingSimple(platform::TimeSpan span) {
    return FormatCountdown(span, Id::LABEL_1DAY_LEFT_SIMPLE, Id::LABEL_TIME_LEFT_SIMPLE,
                           Id::LABEL_DAYS_LEFT_SIMPLE);
}

std::string TimeDisplayUtility::FormatTimeStartsIn(platform::TimeSpan span) {
    return FormatCountdown(span, Id::LABEL_1DAY_START, Id::LABEL_TIME_START, Id::LABEL_DAYS_START);
}

} // namespace Zephrun
