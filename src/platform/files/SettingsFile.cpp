/*
 * Keeps the settings of up to two XML files in one map and answers lookups from it. Load() reads
 * the main file first and the user's second, so that a later entry replaces an earlier one. Each
 * entry from a file remembers its path and offset, from which Fail() builds the place in its
 * message. The map has no lock, and even Get() can add to it.
 */
#include "platform/files/SettingsFile.h"

#include "platform/Errors.h"
#include "platform/data/DataFile.h"
#include "platform/log/Console.h"
#include "platform/text/Format.h"

namespace platform {
namespace {

struct Setting {
    std::string Value;
    std::string File; // empty for an override and for a missing setting
    std::ptrdiff_t Offset = 0;
};

std::map<std::string, Setting, std::less<>> s_values;
std::string s_path; // empty until a file is loaded

void Read(const std::string& path, bool isUserFile) {
    const DataFile file(path);
    if (std::string_view(file.Root().name()) != "settings")
        file.Fail(file.Root(), "the first element must be <settings>, with the others inside it");
    for (const pugi::xml_node section : file.Root().children()) {
        if (section.first_child())
            file.Fail(section, Format("write the settings of <{0}> as attributes", section.name()));
        for (const pugi::xml_attribute setting : section.attributes()) {
            const std::string key = Format("{0}.{1}", section.name(), setting.name());
            // The main file is already in the map here, so its keys decide which names are known.
            if (isUserFile && !s_values.contains(key))
                Console::NotifyUser(Format("{0}: there is no setting {1}, so it has no effect", path, key));
            s_values[key] = {setting.value(), path, section.offset_debug()};
        }
    }
}

} // namespace

void SettingsFile::Load(const std::string& path) {
    s_values.clear();
    s_path.clear();
    Read(path, false);
    // Set only after the main file was read, so after a failure there Get() does not log missing
    // settings.
    s_path = path;
    if (const char* const userFile = std::getenv("ZEPHRUN_SETTINGS")) Read(userFile, true);
}

std::string SettingsFile::Get(std::string_view key) {
    if (const auto found = s_values.find(key); found != s_values.end()) return found->second.Value;
    if (!s_path.empty()) {
        Console::LogError(Format("{0}: the setting {1} is missing", s_path, key));
        // The empty entry makes the next lookup succeed, so the error is logged once per key.
        Override(key, "");
    }
    return {};
}

void SettingsFile::Override(std::string_view key, std::string_view value) {
    // File stays empty, so Fail() names the main file without a position.
    s_values.insert_or_assign(std::string(key), Setting{std::string(value)});
}

void SettingsFile::Fail(std::string_view key, std::string_view message) {
    const auto found = s_values.find(key);
    const bool isInFile = found != s_values.end() && !found->second.File.empty();
    const std::string place =
        isInFile ? DataFile::Location(found->second.File, found->second.Offset) : s_path + ": ";
    throw DataError(Format("{0}the setting {1} {2}", place, key, message));
}

} // namespace platform
