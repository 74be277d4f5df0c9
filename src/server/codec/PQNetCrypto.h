#pragma once

#include <optional>
#include <string>

namespace Zephrun {

class PQNetHTTPResponse;

// Encodes the bodies that are exchanged with the game server: JSON, compressed if that pays, encrypted with
// the key in the setting "gameServer.bodyKey", and written as Base64.
class PQNetCrypto {
public:
    // `isCompressed` receives whether the body is compressed. Returns nullopt if there is no usable key.
    static std::optional<std::string> Encode(const std::string& json, bool& isCompressed);
    // Returns nullopt if the body cannot be decoded.
    static std::optional<std::string> Decode(PQNetHTTPResponse& response);
};

} // namespace Zephrun
