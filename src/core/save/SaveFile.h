#pragma once

#include "core/save/PQPropertyList.h"
#include "core/save/SaveCipher.h"

namespace Zephrun {

// The format of the game's save file:
//   1 byte    save version
//   4 bytes   N, the length of the cipher text
//   N bytes   cipher text
//   8 bytes   trailer: the marker "CRC1" and the CRC-32 of the first 5 + N bytes
// Numbers are little-endian. Older clients write no trailer, and ignore it when they read.
class SaveFile {
public:
    enum class Status {
        Unreadable,    // damaged, or of another version
        WrongChecksum, // could be parsed, but any value may be wrong
        Valid,         // the checksum matches, or the file has no trailer
    };

    SaveFile(std::string_view passPhrase, uint8_t saveVersion, int32_t clientVersion)
        : m_cipher(passPhrase), m_saveVersion(saveVersion), m_clientVersion(clientVersion) {}

    // Replaces the content of `bytes`. A caller that saves often keeps this string: a save can have several
    // megabytes, and getting new memory for it from the system takes longer than all the rest.
    void Write(const PQPropertyList& properties, std::string& bytes) const;
    // The content of the list is unspecified if the result is Unreadable.
    Status Read(std::string_view bytes, PQPropertyList& properties) const;

private:
    SaveCipher m_cipher;
    uint8_t m_saveVersion;
    int32_t m_clientVersion;
};

} // namespace Zephrun
