#include "platform/files/SettingsFile.h"

#include "platform/data/DataFile.h"
#include "platform/log/Console.h"
#include "platform/text/Format.h"

namespace platform {
namespace {

std::map<std::string, std::string, std::less<>> s_values;

void Read(const std::string& path, bool isUserFile) {
    const DataFile file(path);
    for (const pugi::xml_node section : file.Root().children()) {
        for (const pugi::xml_attribute setting : section.attributes()) {
            const std::string key = Format("{0}.{1}", section.name(), setting.name());
            if (isUserFile && !s_values.contains(key))
                Console::NotifyUser(Format("{0}: there is no setting {1}, so it has no effect", path, key));
            s_values[key] = setting.value();
        }
    }
}

} // namespace

void SettingsFile::Load(const std::string& path) {
    s_values.clear();
    Read(path, false);
    if (const char* const userFile = std::getenv("ZEPHRUN_SETTINGS")) Read(userFile, true);
}

std::string SettingsFile::Get(std::string_view key) {
    if (std::optional<std::string> value = Find(key)) return *std::move(value);
    Console::LogError(Format("The setting {0} is missing", key));
    Override(key, "");
    return {};
}

std::optional<std::string> SettingsFile::Find(std::string_view key) {
    const auto found = s_values.find(key);
    return found == s_values.end() ? std::nullopt : std::optional(found->second);
}

void SettingsFile::Override(std::string_view key, std::string_view value) {
    s_values.insert_or_assign(std::string(key), std::string(value));
}

} // namespace platform
