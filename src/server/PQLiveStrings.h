#pragma once

#include "server/records/SessionRecords.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

namespace Zephrun {

// Texts from the game server that override entries of the language table.
// PENDING: PQLiveStrings, ServerDispatch. The hash, loading from a response and saving are missing.
class PQLiveStrings {
public:
    // If two entries have the same identifier, the later one wins.
    explicit PQLiveStrings(const std::vector<LiveStringEntry>& entries);

    // These return null if there is no override. `identifier` must match exactly, including case.
    const std::string* GetString(std::string_view identifier, uint32_t identifierCRC) const;
    const std::string* GetString(uint32_t identifierCRC) const;

private:
    std::unordered_map<uint32_t, LiveStringEntry> m_entriesLookup;
};

} // namespace Zephrun
