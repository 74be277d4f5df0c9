/*
 * Turns JSON text into request bodies and response bodies back into JSON. Encode optionally
 * compresses, then encrypts, then writes Base64, and Decode undoes these steps in reverse. Both
 * use one cipher held in the engine state, and return nullopt when the key setting gave none.
 */
#include "server/codec/PQNetCrypto.h"

#include "core/log/PQOutput.h"
#include "platform/compression/Gzip.h"
#include "platform/crypto/Aes128.h"
#include "platform/crypto/Base64.h"
#include "platform/files/SettingsFile.h"
#include "server/calls/WQNet.h"
#include "server/http/PQNetHTTPResponse.h"

namespace Zephrun {
namespace {

constexpr std::size_t minSizeToCompress = 32;

struct BodyCipher {
    BodyCipher() {
        const std::optional<std::string> key = FromBase64(SettingsFile::Get("gameServer.bodyKey"));
        if (key && key->size() == Aes128::BlockSize)
            Cipher.emplace(*key);
        else
            PQOutput::LogError(
                "The setting gameServer.bodyKey is not the Base64 form of 16 bytes, so the game "
                "stays offline");
    }

    std::optional<AesEcb> Cipher;
};

const std::optional<AesEcb>& Cipher() { return Engine::State<BodyCipher>().Cipher; }

} // namespace

std::optional<std::string> PQNetCrypto::Encode(const std::string& json, bool& isCompressed) {
    isCompressed = false;
    if (!Cipher()) return {};
    std::string packed;
    if (WQNet::UseClientCompression() && json.size() >= minSizeToCompress) {
        packed = Gzip(json);
        // Compression must save at least a fifth. For 1000 bytes of JSON, 800 packed bytes are
        // accepted and 801 are not.
        isCompressed = json.size() * 80 / 100 >= packed.size();
    }
    return ToBase64(Cipher()->Encrypt(isCompressed ? packed : json));
}

std::optional<std::string> PQNetCrypto::Decode(PQNetHTTPResponse& response) {
    if (!Cipher()) return {};
    try {
        std::string text = response.Text();
        // Line breaks and blanks are removed before the Base64 is read. `strchr` also matches the
        // terminator of its string, so without the test for '\0' a zero byte would count as
        // whitespace.
        std::erase_if(text,
                      [](char character) { return character != '\0' && std::strchr(" \t\r\n", character); });
        const std::optional<std::string> encrypted = FromBase64(text);
        std::optional<std::string> data = encrypted ? Cipher()->Decrypt(*encrypted) : std::nullopt;
        // The header's presence alone marks a compressed body; its value is not looked at.
        if (data && !response.GetHeader("PQ-Ctrl").empty()) data = Gunzip(*data, PQNetHTTPResponse::MaxBody);
        return data;
    } catch (const PQNetHTTPException&) {
        return {};
    }
}

} // namespace Zephrun
