#pragma once

#include <compare>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace Zephrun {

// A version such as 1.10.2, with any number of parts. Missing parts count as 0, so 1.2 equals 1.2.0.
class Version {
public:
    Version() = default;
    // An empty list creates version 0.
    explicit Version(const std::vector<uint32_t>& numericIdentifiers);
    // An invalid string is logged and creates an empty version, which compares equal to 0.
    explicit Version(std::string_view version);

    // Sets `error` to the reason if the string is invalid, and clears it otherwise.
    static bool IsVersionStringValid(std::string_view versionString, std::string& error);

    const std::string& ToString() const { return m_version; }

    // Returns -1, 0 or 1.
    int32_t CompareTo(const Version& other) const { return *this < other ? -1 : *this > other; }
    friend std::strong_ordering operator<=>(const Version& a, const Version& b);
    friend bool operator==(const Version& a, const Version& b) { return a <=> b == 0; }

private:
    std::string m_version;
    std::vector<uint32_t> m_numericIdentifiers;
};

} // namespace Zephrun
