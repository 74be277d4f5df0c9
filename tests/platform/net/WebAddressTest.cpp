#include "platform/net/WebAddress.h"

#include <gtest/gtest.h>

namespace platform {
namespace {

std::string Describe(std::string_view text) {
    const std::optional<WebAddress> address = WebAddress::Parse(text);
    if (!address) return "refused";
    return address->Scheme + " | " + address->User + " | " + address->Host + " | " +
           std::to_string(address->Port) + " | " + address->PathAndQuery;
}

TEST(WebAddress, SplitsAddressesAndRefusesInvalidOnes) {
    constexpr std::string_view cases[][2] = {
        {"HTTPS://a.example", "https |  | a.example | 443 | /"},
        {"http://a:8080?x=1#part", "http |  | a | 8080 | /?x=1"},
        {"http://name:pass@word@a/b@c", "http | name:pass@word | a | 80 | /b@c"},
        {"https://[::1]:7/x", "https |  | ::1 | 7 | /x"},
        {"http://a/b c\"%20é", "http |  | a | 80 | /b%20c%22%20%C3%A9"},
        {"http://a/b\r\nHost: other", "refused"},
        {"http://a b/", "refused"},
        {"http://a:0/", "refused"},
        {"http://a:65536/", "refused"},
        {"http://a:b/", "refused"},
        {"http://[::1/", "refused"},
        {"http:///path", "refused"},
        {"file:///etc/passwd", "refused"},
        {"/relative", "refused"},
        {"", "refused"},
    };
    for (const auto& [text, parts] : cases) EXPECT_EQ(Describe(text), parts) << text;
}

TEST(WebAddress, WritesThePortOnlyWhereItIsNeeded) {
    constexpr std::string_view cases[][3] = {
        {"http://a:80/", "a", "http://a/"},
        {"https://user@a:8443/x", "a:8443", "https://a:8443/x"},
        {"https://[::1]:8443/", "[::1]:8443", "https://[::1]:8443/"},
        // The Host header never names the ports 80 and 443, but the address must.
        {"https://a:80/", "a", "https://a:80/"},
    };
    for (const auto& [text, host, written] : cases) {
        const std::optional<WebAddress> address = WebAddress::Parse(text);
        ASSERT_TRUE(address) << text;
        EXPECT_EQ(address->HostAndPort(), host);
        EXPECT_EQ(address->ToText(), written);
    }
}

} // namespace
} // namespace platform
