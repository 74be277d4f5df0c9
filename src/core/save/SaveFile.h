#pragma once

#include "core/save/PQPropertyList.h"
#include "platform/crypto/Aes128.h"

namespace Zephrun {

// The save file's bytes: the save version, the length of what follows as a little-endian number of 32 bits,
// and the enciphered text. Its lines are the client version, the number of properties, and for each of them
// the key and the value.
class SaveFile {
public:
    SaveFile(std::string_view passPhrase, uint8_t saveVersion, int32_t clientVersion);

    std::string Write(const PQPropertyList& properties) const;
    // False when the bytes are damaged or of another version; the list then holds anything.
    bool Read(std::string_view bytes, PQPropertyList& properties) const;

private:
    Aes128 m_cipher;
    uint8_t m_saveVersion;
    int32_t m_clientVersion;
};

} // namespace Zephrun
