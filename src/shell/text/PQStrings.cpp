#include "shell/text/PQStrings.h"

#include "platform/text/Format.h"
#include "server/PQLiveStrings.h"
#include "shell/text/LanguageStringIdentifier.h"

namespace Zephrun {

DESCRIBE_RECORD(PQStrings::Text, id, with, text)
DESCRIBE_ASSET(PQStrings, platform::Asset, m_texts)

std::string PQStrings::GetString(std::string_view identifier) const {
    if (!m_strings) return "Localisation file not loaded";
    if (identifier.empty()) return {};
    const std::string_view name = GetStringID(identifier);
    const uint32_t identifierCRC = PQCRC32::Generate(name);
    const std::string* live = m_liveStrings ? m_liveStrings->GetString(name, identifierCRC) : nullptr;
    return live ? *live : GetString(identifierCRC);
}

std::string PQStrings::GetString(LanguageStringIdentifier identifier) const {
    if (identifier == LanguageStringIdentifier::None) return {};
    return GetString(static_cast<uint32_t>(identifier));
}

std::string PQStrings::GetString(uint32_t identifierCRC) const {
    if (!m_strings) return "Localisation file not loaded";
    const auto found = m_strings->find(identifierCRC);
    if (found == m_strings->end()) return platform::Format("CRC: {0} NOT FOUND", identifierCRC);
    const std::string* live = m_liveStrings ? m_liveStrings->GetString(identifierCRC) : nullptr;
    return live ? *live : found->second;
}

const platform::Enumeration& PQStrings::Identifiers(const platform::Enumeration& namesInCode) {
    if (m_identifiers) return *m_identifiers;
    std::vector<platform::Enumeration::Member> members(namesInCode.Members().begin(),
                                                       namesInCode.Members().end());
    for (const Text& text : m_texts) {
        const int32_t hash = PQCRC32::GenerateInt(text.id);
        if (namesInCode.NameOf(hash).empty()) members.push_back({text.id, hash});
    }
    return m_identifiers.emplace(members);
}

void PQStrings::GenerateStringLookUp(bool force) {
    if (m_texts.empty() || (m_strings && !force)) return;
    m_strings.emplace().reserve(m_texts.size());
    for (const Text& text : m_texts) {
        m_strings->insert_or_assign(PQCRC32::Generate(GetStringID(text.id)), text.text);
    }
}

std::string_view PQStrings::GetStringID(std::string_view text) {
    text = text.substr(0, text.find_last_not_of("\r\n ") + 1);
    return text.substr(std::min(text.find_first_not_of(' '), text.size()));
}

} // namespace Zephrun
