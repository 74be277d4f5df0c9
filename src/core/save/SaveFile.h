#pragma once

#include "core/save/PQPropertyList.h"
#include "core/save/SaveCipher.h"

namespace Zephrun {

// The bytes of the game's save file: the save version in one byte, and the enciphered text.
class SaveFile {
public:
    SaveFile(std::string_view passPhrase, uint8_t saveVersion, int32_t clientVersion)
        : m_cipher(passPhrase), m_saveVersion(saveVersion), m_clientVersion(clientVersion) {}

    std::string Write(const PQPropertyList& properties) const;
    // False when the bytes are damaged or of another version; the list then holds anything.
    bool Read(std::string_view bytes, PQPropertyList& properties) const;

private:
    SaveCipher m_cipher;
    uint8_t m_saveVersion;
    int32_t m_clientVersion;
};

} // namespace Zephrun
