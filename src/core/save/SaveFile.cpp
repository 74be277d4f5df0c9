#include "core/save/SaveFile.h"

#include "core/save/SaveText.h"
#include "platform/crypto/Crc32.h"

namespace Zephrun {

namespace {

constexpr std::string_view checksumMarker = "CRC1";
constexpr std::size_t trailerSize = checksumMarker.size() + sizeof(uint32_t);
static_assert(trailerSize % Aes128::BlockSize != 0, "A trailer must not pass for cipher text");

std::string TrailerFor(std::string_view body) {
    const uint32_t checksum = Crc32(body);
    std::string trailer(checksumMarker);
    for (std::size_t i = 0; i < sizeof checksum; ++i) trailer.push_back(static_cast<char>(checksum >> 8 * i));
    return trailer;
}

// Older clients did not truncate the file, so the end of a longer save may follow the cipher text. Such a
// leftover consists of whole cipher blocks. A trailer can therefore be recognised by its size even when its
// marker is damaged.
bool IsTrailer(std::string_view tail) {
    return tail.size() == trailerSize || tail.starts_with(checksumMarker);
}

} // namespace

void SaveFile::Write(const PQPropertyList& properties, std::string& bytes) const {
    bytes.assign(1 + SaveCipher::LengthSize, static_cast<char>(m_saveVersion));
    SaveText::Append(properties, m_clientVersion, bytes);
    m_cipher.EncryptFrom(1, bytes);
    bytes.append(TrailerFor(bytes));
}

SaveFile::Status SaveFile::Read(std::string_view bytes, PQPropertyList& properties) const {
    if (bytes.empty() || static_cast<uint8_t>(bytes[0]) != m_saveVersion) return Status::Unreadable;
    // A damaged length fails here: a smaller one cuts off the last line, and a larger one includes the
    // trailer, which is not a whole block.
    std::string_view tail;
    const std::optional<std::string> text = m_cipher.Decrypt(bytes.substr(1), &tail);
    if (!text || !SaveText::Read(*text, m_clientVersion, properties)) return Status::Unreadable;

    const std::string_view body = bytes.substr(0, bytes.size() - tail.size());
    return !IsTrailer(tail) || tail.starts_with(TrailerFor(body)) ? Status::Valid : Status::WrongChecksum;
}

} // namespace Zephrun
