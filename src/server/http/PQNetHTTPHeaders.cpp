/*
 * Stores headers as a list of names, each with its values, and writes them out as the lines of a
 * message. Lookups and additions go through Find(), which creates a missing entry, while Pop()
 * removes the entry itself. Values enter through Add(), also from Set(), so the character check
 * there covers them all.
 */
#include "server/http/PQNetHTTPHeaders.h"

#include "platform/Errors.h"

#include <algorithm>

#include <strings.h>

namespace Zephrun {
namespace {

bool IsSameName(std::string_view a, std::string_view b) {
    return a.size() == b.size() && strncasecmp(a.data(), b.data(), a.size()) == 0;
}

// A line break in a value would add headers of its own.
void CheckCharacters(std::string_view text) {
    // Takes an unsigned character, so that bytes from 128 up, as in UTF-8, do not count as
    // negative and pass. The value "a\r\nb" fails at its carriage return, 13; a tab, 9, passes.
    const auto isControl = [](unsigned char character) {
        return (character < ' ' && character != '\t') || character == 127;
    };
    if (std::ranges::any_of(text, isControl))
        throw platform::InvalidArgumentError("A header contains control characters");
}

} // namespace

std::string PQNetHTTPHeaders::Get(std::string_view name) {
    const std::vector<std::string>& values = GetAll(name);
    return values.empty() ? std::string() : values.front();
}

void PQNetHTTPHeaders::Add(std::string_view name, std::string value) {
    CheckCharacters(name);
    CheckCharacters(value);
    Find(name).Values.push_back(std::move(value));
}

void PQNetHTTPHeaders::Set(std::string_view name, std::string value) {
    // Clearing instead of removing the entry keeps the header's place in the order.
    Find(name).Values.clear();
    Add(name, std::move(value));
}

void PQNetHTTPHeaders::Pop(std::string_view name) {
    std::erase_if(m_entries, [name](const Entry& entry) { return IsSameName(entry.Name, name); });
}

std::vector<std::string> PQNetHTTPHeaders::Keys() const {
    std::vector<std::string> names;
    for (const Entry& entry : m_entries) names.push_back(entry.Name);
    return names;
}

void PQNetHTTPHeaders::Write(std::string& message) const {
    for (const Entry& entry : m_entries) {
        for (const std::string& value : entry.Values)
            message.append(entry.Name).append(": ").append(value).append(EOL);
    }
}

PQNetHTTPHeaders::Entry& PQNetHTTPHeaders::Find(std::string_view name) {
    const auto found =
        std::ranges::find_if(m_entries, [name](const Entry& entry) { return IsSameName(entry.Name, name); });
    // A new entry may move the others in memory, so a reference from here or from GetAll() lasts
    // only until another name is entered.
    return found != m_entries.end() ? *found : m_entries.emplace_back(Entry{std::string(name), {}});
}

} // namespace Zephrun
