/*
 * Keeps the server's response as received and finds its entries by the CRC of their identifiers.
 * Only the response is saved; the constructor builds the lookup again on loading.
 */
#include "server/PQLiveStrings.h"

#include "core/text/PQCRC32.h"
#include "server/codec/PQNetJSONSerializer.h"

namespace Zephrun {

PQLiveStrings::PQLiveStrings(GetLiveStringsResponse response) : m_currentData(std::move(response)) {
    // Reads m_currentData because `response` has already been moved from.
    for (std::size_t i = 0; i < m_currentData.m_entries.size(); ++i)
        m_entriesLookup.insert_or_assign(PQCRC32::Generate(m_currentData.m_entries[i].m_k), i);
}

std::shared_ptr<const PQLiveStrings> PQLiveStrings::LoadFromSaveData(const std::string& jsonData) {
    const std::optional<PQNetObjectMap> map = PQNetJSONSerializer::Decode(jsonData);
    std::optional<GetLiveStringsResponse> data =
        map ? GetLiveStringsResponse::fromObject(*map) : std::nullopt;
    // Null covers both a text that cannot be decoded and a decoded map that is not a valid
    // response.
    return data ? std::make_shared<const PQLiveStrings>(*std::move(data)) : nullptr;
}

std::string PQLiveStrings::SaveToSaveData() const {
    return PQNetJSONSerializer::Encode(m_currentData.toObject());
}

const std::string* PQLiveStrings::GetString(std::string_view identifier, uint32_t identifierCRC) const {
    const auto found = m_entriesLookup.find(identifierCRC);
    if (found == m_entriesLookup.end()) return nullptr;
    const LiveStringEntry& entry = m_currentData.m_entries[found->second];
    // Different identifiers can share a CRC, so the identifier itself is compared too. The
    // returned pointer leads into m_currentData and is valid only as long as this object.
    return entry.m_k == identifier ? &entry.m_v : nullptr;
}

// There is no identifier to compare here, so the CRC alone decides.
const std::string* PQLiveStrings::GetString(uint32_t identifierCRC) const {
    const auto found = m_entriesLookup.find(identifierCRC);
    return found != m_entriesLookup.end() ? &m_currentData.m_entries[found->second].m_v : nullptr;
}

} // namespace Zephrun
