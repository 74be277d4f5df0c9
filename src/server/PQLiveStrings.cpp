#include "server/PQLiveStrings.h"

#include "core/text/PQCRC32.h"

namespace Zephrun {

PQLiveStrings::PQLiveStrings(const std::vector<LiveStringEntry>& entries) {
    for (const LiveStringEntry& entry : entries)
        m_entriesLookup.insert_or_assign(PQCRC32::Generate(entry.m_k), entry);
}

const std::string* PQLiveStrings::GetString(std::string_view identifier, uint32_t identifierCRC) const {
    const auto found = m_entriesLookup.find(identifierCRC);
    return found != m_entriesLookup.end() && found->second.m_k == identifier ? &found->second.m_v : nullptr;
}

const std::string* PQLiveStrings::GetString(uint32_t identifierCRC) const {
    const auto found = m_entriesLookup.find(identifierCRC);
    return found != m_entriesLookup.end() ? &found->second.m_v : nullptr;
}

} // namespace Zephrun
