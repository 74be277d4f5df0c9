#include "platform/files/SettingsFile.h"

#include "platform/Errors.h"
#include "platform/files/Files.h"
#include "platform/log/Console.h"
#include "platform/text/Format.h"

#include <pugixml.hpp>

namespace platform {
namespace {

std::map<std::string, std::string, std::less<>> s_values;

void Read(const std::string& path) {
    const std::optional<std::string> text = Files::ReadWhole(path);
    if (!text) throw DataError(Format("{0}:1: the settings file does not exist", path));
    pugi::xml_document document;
    const pugi::xml_parse_result result = document.load_buffer(text->data(), text->size());
    if (!result) {
        const auto line = 1 + std::count(text->begin(), text->begin() + result.offset, '\n');
        throw DataError(Format("{0}:{1}: {2}", path, line, result.description()));
    }
    for (const pugi::xml_node subject : document.child("settings").children()) {
        for (const pugi::xml_attribute setting : subject.attributes()) {
            s_values[Format("{0}.{1}", subject.name(), setting.name())] = setting.value();
        }
    }
}

} // namespace

void SettingsFile::Load(const std::string& path) {
    s_values.clear();
    Read(path);
    if (const char* const usersOwn = std::getenv("ZEPHRUN_SETTINGS")) Read(usersOwn);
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
