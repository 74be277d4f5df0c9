#include "core/save/SaveFile.h"

#include "core/log/PQOutput.h"
#include "platform/Errors.h"
#include "platform/crypto/Base64.h"
#include "platform/files/SettingsFile.h"
#include "platform/text/Parse.h"

namespace Zephrun {

namespace {

constexpr std::size_t headerSize = 5;

std::string EncryptionKey(std::string_view passPhrase) {
    const std::string key = ToBase64(passPhrase).substr(0, Aes128::BlockSize);
    if (key.size() < Aes128::BlockSize) throw InvalidArgumentError("The save's pass phrase is too short");
    return key;
}

// The format has no escape for the end of a line.
void AppendValue(std::string& text, const PQPropertyList::Property& property) {
    const std::string& value = property.m_value;
    if (value.find_first_of("\r\n") == value.npos) {
        text.append(value);
        return;
    }
    PQOutput::LogError(Format("The saved value \"{0}\" loses its line breaks", property.m_name));
    for (std::size_t i = 0; i < value.size(); ++i) {
        if (value[i] == '\r' && i + 1 < value.size() && value[i + 1] == '\n') continue;
        text.push_back(value[i] == '\r' || value[i] == '\n' ? ' ' : value[i]);
    }
}

// Takes a line off the text; what stands behind the last line feed is a line too.
std::optional<std::string_view> NextLine(std::optional<std::string_view>& text) {
    if (!text) return {};
    const std::size_t end = text->find('\n');
    std::string_view line = text->substr(0, end);
    if (end == text->npos)
        text.reset();
    else
        text->remove_prefix(end + 1);
    if (text && line.ends_with('\r')) line.remove_suffix(1);
    return line;
}

template <class T>
std::optional<T> NextNumber(std::optional<std::string_view>& text) {
    const auto line = NextLine(text);
    return line ? ParseNumber<T>(*line) : std::nullopt;
}

} // namespace

SaveFile::SaveFile(std::string_view passPhrase, uint8_t saveVersion, int32_t clientVersion)
    : m_cipher(EncryptionKey(passPhrase), SettingsFile::Get("save.initialisationVector")),
      m_saveVersion(saveVersion),
      m_clientVersion(clientVersion) {}

std::string SaveFile::Write(const PQPropertyList& properties) const {
    std::string text;
    text.reserve(64 * properties.Properties().size());
    DigitBuffer digits;
    text.append(ToDigits(m_clientVersion, digits)).push_back('\n');
    text.append(ToDigits(properties.Properties().size(), digits)).push_back('\n');
    for (const PQPropertyList::Property& property : properties.Properties()) {
        text.append(ToDigits(property.m_nameCRC, digits)).push_back('\n');
        AppendValue(text, property);
        text.push_back('\n');
    }

    const std::string cipherText = m_cipher.Encrypt(text);
    std::string bytes(1, static_cast<char>(m_saveVersion));
    bytes.reserve(headerSize + cipherText.size());
    for (int shift = 0; shift < 32; shift += 8)
        bytes.push_back(static_cast<char>(cipherText.size() >> shift));
    return bytes.append(cipherText);
}

bool SaveFile::Read(std::string_view bytes, PQPropertyList& properties) const {
    if (bytes.size() < headerSize || static_cast<uint8_t>(bytes[0]) != m_saveVersion) return false;
    uint32_t size = 0;
    for (int i = 0; i < 4; ++i) size |= static_cast<uint32_t>(static_cast<uint8_t>(bytes[1 + i])) << 8 * i;
    // Older clients left the end of a longer file behind the text.
    const std::optional<std::string> text = m_cipher.Decrypt(bytes.substr(headerSize, size));
    if (!text) return false;

    std::optional<std::string_view> rest = *text;
    if (NextNumber<int32_t>(rest) != m_clientVersion) return false;
    const auto count = NextNumber<uint32_t>(rest);
    // Each property has two lines, so that a wrong number reserves no memory.
    if (!rest || !count || *count > rest->size() / 2) return false;

    properties.Clear();
    properties.Reserve(*count);
    for (uint32_t i = 0; i < *count; ++i) {
        const auto key = NextNumber<uint32_t>(rest);
        const auto value = NextLine(rest);
        if (!key || !value) return false;
        properties.AddProperty(*key, std::string(*value));
    }
    return true;
}

} // namespace Zephrun
