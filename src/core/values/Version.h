#pragma once

#include <compare>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace Zephrun {

// A version such as 1.10.2, of any length. Numbers that are missing count as 0: 1.2 is 1.2.0.
class Version {
public:
    Version() = default;
    // None is version 0.
    explicit Version(const std::vector<uint32_t>& numericIdentifiers);
    // A text that is no version is logged and leaves an empty one, which compares as 0.
    explicit Version(std::string_view version);

    // `error` says what is wrong, or is empty.
    static bool IsVersionStringValid(std::string_view versionString, std::string& error);

    const std::string& ToString() const { return m_version; }

    // -1, 0 or 1
    int32_t CompareTo(const Version& other) const { return *this < other ? -1 : *this > other; }
    friend std::strong_ordering operator<=>(const Version& a, const Version& b);
    friend bool operator==(const Version& a, const Version& b) { return a <=> b == 0; }

private:
    std::string m_version;
    std::vector<uint32_t> m_numericIdentifiers;
};

} // namespace Zephrun
