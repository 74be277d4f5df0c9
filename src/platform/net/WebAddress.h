#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace platform {

// The parts of an absolute http or https address.
struct WebAddress {
    // Returns nullopt for any other address, and for one that contains control characters.
    static std::optional<WebAddress> Parse(std::string_view text);

    bool IsSecure() const { return Scheme == "https"; }
    // The host, with its port unless that is the default of http or https.
    std::string HostAndPort() const;
    std::string ToText() const; // without the user

    std::string Scheme; // in lower case
    std::string User;   // "name" or "name:password"; usually empty
    std::string Host;   // a literal IPv6 address has no brackets
    std::uint16_t Port = 0;
    std::string PathAndQuery; // starts with "/"; characters that HTTP does not allow are escaped
};

} // namespace platform
