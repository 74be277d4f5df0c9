/*
 * Turns text names into the advert enums, reads the clock, and wraps small-file access for the
 * publisher's layer. Everything is static and keeps no state between calls. FullFilePath has to
 * come first for a bare file name, since the load, save and delete functions pass on the path they
 * are given.
 */
#include "publisher/bridge/ZNUtil.h"

#include "core/time/PQTime.h"
#include "platform/files/Files.h"
#include "platform/reflection/Describe.h"
#include "platform/text/Format.h"

DESCRIBE_ENUM(Zephrun::ZNADStateEnum, adNone, adFetch, adFetchSuccess, adFetchFail, adShow, adShowSuccess,
              adShowFail, adClose, adClick, adShowCmplete, adError, adFinsh)
DESCRIBE_ENUM(Zephrun::ZNADPositionEnum, none, reward, banner, interstitial, native, later)

namespace Zephrun {

using platform::Files;

std::optional<ZNADStateEnum> ZNUtil::GetZNADStateEnum(std::string_view name) {
    return platform::ParseEnum<ZNADStateEnum>(name);
}
std::optional<ZNADPositionEnum> ZNUtil::GetZNADPositionEnum(std::string_view name) {
    return platform::ParseEnum<ZNADPositionEnum>(name);
}

int64_t ZNUtil::NowTimestampMillisecond() { return PQTime::GetUnixTimestampMilliseconds(); }
// Derived from the millisecond clock, so both times agree: 1999 ms gives 1 s.
int64_t ZNUtil::NowTimestampSecond() { return NowTimestampMillisecond() / 1000; }

std::string ZNUtil::FullFilePath(std::string_view fileName) {
    return platform::Format("{0}/{1}", Files::DataFolder(), fileName);
}
std::optional<std::string> ZNUtil::LoadFileData(const std::string& path) { return Files::ReadText(path); }
void ZNUtil::SaveFileData(const std::string& path, std::string_view content, bool append) {
    // Appending keeps what the file holds, while the other branch replaces it.
    if (append)
        Files::Append(path, content);
    else
        Files::WriteWhole(path, content);
}
void ZNUtil::DeleteFile(const std::string& path) { Files::Delete(path); }

} // namespace Zephrun
