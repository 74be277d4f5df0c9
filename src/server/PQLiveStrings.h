#pragma once

#include "server/records/SessionRecords.h"

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>

namespace Zephrun {

// Texts from the game server that override entries of the language table.
class PQLiveStrings {
public:
    // If two entries have the same identifier, the later one wins.
    explicit PQLiveStrings(GetLiveStringsResponse response);
    // Returns null for an invalid text.
    static std::shared_ptr<const PQLiveStrings> LoadFromSaveData(const std::string& jsonData);
    std::string SaveToSaveData() const;

    // Identifies this set of texts.
    const std::string& Hash() const { return m_currentData.m_hash; }

    // These return null if there is no override. `identifier` must match exactly, including case.
    const std::string* GetString(std::string_view identifier, uint32_t identifierCRC) const;
    const std::string* GetString(uint32_t identifierCRC) const;

private:
    GetLiveStringsResponse m_currentData;
    std::unordered_map<uint32_t, std::size_t> m_entriesLookup; // positions in the data
};

} // namespace Zephrun
