#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace Zephrun {

inline constexpr std::string_view EOL = "\r\n"; // ends every line of an HTTP message

// The headers of an HTTP message, in the order in which their names were first used. Names ignore case. Every
// lookup enters its name, but a name without values is not written.
class PQNetHTTPHeaders {
public:
    const std::vector<std::string>& GetAll(std::string_view name) { return Find(name).Values; }
    // Returns the first value, or an empty string.
    std::string Get(std::string_view name);
    void Add(std::string_view name, std::string value);
    // Replaces all values.
    void Set(std::string_view name, std::string value);
    bool Contains(std::string_view name) { return !GetAll(name).empty(); }
    void Pop(std::string_view name);
    std::vector<std::string> Keys() const;
    void Clear() { m_entries.clear(); }

    // Appends one line for each value.
    void Write(std::string& message) const;

private:
    struct Entry {
        std::string Name;
        std::vector<std::string> Values;
    };

    Entry& Find(std::string_view name);

    std::vector<Entry> m_entries;
};

} // namespace Zephrun
