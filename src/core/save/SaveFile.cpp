#include "core/save/SaveFile.h"

#include "core/save/SaveText.h"

namespace Zephrun {

std::string SaveFile::Write(const PQPropertyList& properties) const {
    return static_cast<char>(m_saveVersion) + m_cipher.Encrypt(SaveText::Write(properties, m_clientVersion));
}

// Older clients left the end of a longer file behind the text.
bool SaveFile::Read(std::string_view bytes, PQPropertyList& properties) const {
    if (bytes.empty() || static_cast<uint8_t>(bytes[0]) != m_saveVersion) return false;
    const std::optional<std::string> text = m_cipher.Decrypt(bytes.substr(1));
    return text && SaveText::Read(*text, m_clientVersion, properties);
}

} // namespace Zephrun
