/*
 * Splits an http or https address into its parts and puts them together again. Parse() separates
 * the scheme, then the authority from the path, then the user, host and port within the authority;
 * a part that it cannot accept ends it with nullopt. ToText() builds on HostAndPort().
 */
#include "platform/net/WebAddress.h"

#include "platform/text/Parse.h"
#include "platform/text/PercentEncoding.h"

#include <algorithm>

namespace platform {
namespace {

constexpr bool IsControl(char character) {
    // Without the cast, bytes from 128 up would be negative where char is signed, and would count
    // as control characters.
    return static_cast<unsigned char>(character) < ' ' || character == 127;
}

// Escapes what HTTP does not allow in a request line, but keeps existing escapes and separators.
std::string Escape(std::string_view text) {
    std::string escaped;
    for (const char character : text) {
        // The percent sign passes, so "%20" stays as it is, while a space is escaped.
        const bool isAllowed = character > ' ' && character < 127 && !std::strchr("\"<>\\^`{|}", character);
        if (isAllowed)
            escaped.push_back(character);
        else
            escaped.append(PercentEncode({&character, 1}));
    }
    return escaped;
}

} // namespace

std::optional<WebAddress> WebAddress::Parse(std::string_view text) {
    const std::size_t schemeEnd = text.find("://");
    if (schemeEnd == text.npos || std::ranges::any_of(text, IsControl)) return {};
    WebAddress address;
    for (const char letter : text.substr(0, schemeEnd))
        address.Scheme.push_back(letter >= 'A' && letter <= 'Z' ? letter + ('a' - 'A') : letter);
    if (address.Scheme != "http" && address.Scheme != "https") return {};

    text.remove_prefix(schemeEnd + 3);
    text = text.substr(0, text.find('#'));
    const std::size_t authorityEnd = std::min(text.find_first_of("/?"), text.size());
    std::string_view authority = text.substr(0, authorityEnd);
    const std::string_view path = text.substr(authorityEnd);
    // A query without a path, such as "?x=1", becomes "/?x=1".
    address.PathAndQuery = (path.starts_with('/') ? "" : "/") + Escape(path);

    // The last "@" counts, so "a@b@host" gives the user "a@b".
    if (const std::size_t userEnd = authority.rfind('@'); userEnd != authority.npos) {
        address.User = authority.substr(0, userEnd);
        authority.remove_prefix(userEnd + 1);
    }
    const bool isBracketed = authority.starts_with('[');
    // In "[::1]:8080" the closing bracket is at 4, so the host is "::1" and ":8080" remains. Only
    // an unclosed bracket gives npos.
    const std::size_t hostEnd =
        isBracketed ? authority.find(']') : std::min(authority.find(':'), authority.size());
    if (hostEnd == authority.npos) return {};
    address.Host = authority.substr(isBracketed, hostEnd - isBracketed);
    authority.remove_prefix(hostEnd + isBracketed);
    if (address.Host.empty() || address.Host.find(' ') != std::string::npos) return {};

    address.Port = address.IsSecure() ? 443 : 80;
    if (authority.empty()) return address;
    // Parsing into 32 bits lets 70000 be recognised and rejected by the range check.
    const std::optional<uint32_t> port = ParseNumber<uint32_t>(authority.substr(1));
    if (authority.front() != ':' || !port || *port == 0 || *port > 65535) return {};
    address.Port = static_cast<std::uint16_t>(*port);
    return address;
}

std::string WebAddress::HostAndPort() const {
    const std::string host = Host.find(':') == std::string::npos ? Host : "[" + Host + "]";
    return Port == 80 || Port == 443 ? host : host + ":" + std::to_string(Port);
}

std::string WebAddress::ToText() const {
    // HostAndPort() leaves out 80 and 443 under either scheme, so the one that is not this
    // scheme's default is added here: https on port 80 gets ":80". Port 8080 is already in the
    // text.
    const bool isDefaultPort = Port == (IsSecure() ? 443 : 80);
    const std::string port = isDefaultPort || (Port != 80 && Port != 443) ? "" : ":" + std::to_string(Port);
    return Scheme + "://" + HostAndPort() + port + PathAndQuery;
}

} // namespace platform
