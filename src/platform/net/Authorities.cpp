/*
 * Keeps the extra certificate files as one colon-separated setting, which is split anew on each
 * call.
 */
#include "platform/net/Authorities.h"

#include "platform/files/SettingsFile.h"
#include "platform/text/Parse.h"

namespace platform {
namespace {

constexpr std::string_view settingName = "http.authorities";

} // namespace

std::vector<std::string> Authorities::Files() {
    const std::string setting = SettingsFile::Get(settingName);
    std::vector<std::string> files;
    for (std::string_view rest = setting; !rest.empty();) files.emplace_back(TakeToken(rest, ':'));
    // Adding to an empty setting leaves a leading colon, and so an empty name.
    std::erase(files, "");
    return files;
}

void Authorities::Add(const std::string& file) {
    SettingsFile::Override(settingName, SettingsFile::Get(settingName) + ":" + file);
}

} // namespace platform
