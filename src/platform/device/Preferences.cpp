/*
 * Keeps keyed text values in a map and mirrors the map in an XML file in the data folder. The
 * public functions reach the PreferenceFile through File(), whose constructor loads the file.
 * Lookups are answered from memory, while a change goes through Save, which writes the whole map
 * again. File errors are logged and not passed on, so callers cannot tell whether a change has
 * reached the disk.
 */
#include "platform/device/Preferences.h"

#include "platform/Errors.h"
#include "platform/files/Files.h"
#include "platform/log/Console.h"
#include "platform/objects/Engine.h"
#include "platform/text/Format.h"
#include "platform/text/Parse.h"

#include <map>
#include <pugixml.hpp>
#include <sstream>

namespace platform {
namespace {

class PreferenceFile {
public:
    PreferenceFile() {
        try {
            const std::optional<std::string> text = Files::ReadWhole(m_path);
            pugi::xml_document document;
            // Without any text, the map stays empty, nothing is logged, and saving stays allowed.
            if (text && !document.load_buffer(text->data(), text->size()))
                Console::LogError(Format("The preferences in {0} are damaged and start empty", m_path));
            // A missing root gives no items. If a key occurs twice, emplace keeps the first value.
            for (const pugi::xml_node& item : document.child("preferences").children("item"))
                m_values.emplace(item.attribute("key").value(), item.attribute("value").value());
        } catch (const FileError& error) {
            Console::LogError(Format("Cannot read the preferences: {0}", error.what()));
            m_canSave = false; // the file may be intact
        }
    }

    // Returns null for an unknown key. The pointer leads into the map, so copy the text before the
    // entry is changed or deleted.
    const std::string* Find(std::string_view key) const {
        const auto entry = m_values.find(key);
        return entry == m_values.end() ? nullptr : &entry->second;
    }

    void Set(std::string_view key, std::string_view value) {
        // An equal value returns early, so setting the same preference repeatedly does not rewrite
        // the file.
        if (const std::string* current = Find(key); current && *current == value) return;
        m_values.insert_or_assign(std::string(key), std::string(value));
        Save();
    }

    void Delete(std::string_view key) {
        const auto entry = m_values.find(key);
        if (entry == m_values.end()) return;
        m_values.erase(entry);
        Save();
    }

    void DeleteAll() {
        m_values.clear();
        Save();
    }

private:
    void Save() const {
        if (!m_canSave) return;
        pugi::xml_document document;
        pugi::xml_node root = document.append_child("preferences");
        for (const auto& [key, value] : m_values) {
            pugi::xml_node item = root.append_child("item");
            item.append_attribute("key") = key.c_str();
            item.append_attribute("value") = value.c_str();
        }
        std::ostringstream text;
        document.save(text);
        try {
            // If this fails, the new values stay in memory, and the next change tries to write all
            // of them again.
            Files::WriteWhole(m_path, text.str());
        } catch (const FileError& error) {
            Console::LogError(Format("Cannot save the preferences: {0}", error.what()));
        }
    }

    const std::string m_path = Files::DataFolder() + "/preferences.xml";
    // The transparent comparison lets Find and Delete search with a string_view without building a
    // string.
    std::map<std::string, std::string, std::less<>> m_values;
    // False once reading has failed. Changes then last only in memory, so an incomplete map cannot
    // replace the file.
    bool m_canSave = true;
};

PreferenceFile& File() { return Engine::State<PreferenceFile>(); }

} // namespace

int32_t Preferences::GetInt(std::string_view key, int32_t fallback) {
    const std::string* value = File().Find(key);
    // The fallback also covers a stored text that does not parse as a number.
    return value ? ParseNumber<int32_t>(*value).value_or(fallback) : fallback;
}

void Preferences::SetInt(std::string_view key, int32_t value) { File().Set(key, ToText(value)); }

std::string Preferences::GetText(std::string_view key, std::string_view fallback) {
    const std::string* value = File().Find(key);
    return std::string(value ? std::string_view(*value) : fallback);
}

void Preferences::SetText(std::string_view key, std::string_view value) { File().Set(key, value); }

// The pointer converts to bool, so a key with an empty value still counts as present.
bool Preferences::Has(std::string_view key) { return File().Find(key); }

void Preferences::Delete(std::string_view key) { File().Delete(key); }

void Preferences::DeleteAll() { File().DeleteAll(); }

} // namespace platform
