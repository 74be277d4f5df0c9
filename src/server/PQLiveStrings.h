#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace Zephrun {

// Texts that the game server sends to replace those of the language table.
class PQLiveStrings {
public:
    struct Entry {
        std::string k; // the identifier
        std::string v; // its text
    };

    // Of two entries with one identifier the later one counts.
    explicit PQLiveStrings(const std::vector<Entry>& entries);

    // None when the server sent nothing for the identifier. Written out, it must match letter for letter.
    const std::string* GetString(std::string_view identifier, uint32_t identifierCRC) const;
    const std::string* GetString(uint32_t identifierCRC) const;

private:
    std::unordered_map<uint32_t, Entry> m_entriesLookup;
};

} // namespace Zephrun
