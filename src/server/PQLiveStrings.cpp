#include "server/PQLiveStrings.h"

#include "core/text/PQCRC32.h"

namespace Zephrun {

PQLiveStrings::PQLiveStrings(const std::vector<Entry>& entries) {
    for (const Entry& entry : entries) m_entriesLookup.insert_or_assign(PQCRC32::Generate(entry.k), entry);
}

const std::string* PQLiveStrings::GetString(std::string_view identifier, uint32_t identifierCRC) const {
    const auto found = m_entriesLookup.find(identifierCRC);
    return found != m_entriesLookup.end() && found->second.k == identifier ? &found->second.v : nullptr;
}

const std::string* PQLiveStrings::GetString(uint32_t identifierCRC) const {
    const auto found = m_entriesLookup.find(identifierCRC);
    return found != m_entriesLookup.end() ? &found->second.v : nullptr;
}

} // namespace Zephrun
