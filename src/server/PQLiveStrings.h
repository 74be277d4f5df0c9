#pragma once

#include "server/records/SessionRecords.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace Zephrun {

// Texts that the game server sends to replace those of the language table.
class PQLiveStrings {
public:
    // Of two entries with one identifier the later one counts.
    explicit PQLiveStrings(const std::vector<LiveStringEntry>& entries);

    // None when the server sent nothing for the identifier. Written out, it must match letter for letter.
    const std::string* GetString(std::string_view identifier, uint32_t identifierCRC) const;
    const std::string* GetString(uint32_t identifierCRC) const;

private:
    std::unordered_map<uint32_t, LiveStringEntry> m_entriesLookup;
};

} // namespace Zephrun
