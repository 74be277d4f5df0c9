/*
 * Parses, prints and orders dotted version numbers. The text constructor and IsVersionStringValid
 * both go through ReadIdentifiers, so they accept the same strings and produce the same error
 * text. A version keeps its text next to its numbers. Comparison looks at the numbers alone, so
 * 1.02 equals 1.2 although the two print differently.
 */
#include "core/unused/values/Version.h"

#include "core/log/PQOutput.h"
#include "platform/text/Format.h"

#include <algorithm>
#include <charconv>

namespace Zephrun {

namespace {

constexpr char separator = '.';

// Rejects signs and whitespace.
bool ReadNumber(std::string_view part, uint32_t& number) {
    const auto read = std::from_chars(part.data(), part.data() + part.size(), number);
    // from_chars stops without an error at the first character that is no digit, so "2b" would
    // pass as 2 without the check of the end pointer. An empty part or a number above 4294967295
    // fails through the error code.
    return read.ec == std::errc() && read.ptr == part.data() + part.size();
}

std::string DescribeFault(std::string_view version, std::size_t location, std::string_view part) {
    const std::string prefix = platform::Format(
        "The numeric identifier in location {0} of version '{1}' split using '{2}' as separator", location,
        version, separator);
    if (part.empty()) return prefix + " is null or empty.";
    return platform::Format("{0}, which is '{1}', is not an unsigned digit only number.", prefix, part);
}

// Returns false and sets `error` if any part of the version is not a number.
bool ReadIdentifiers(std::string_view version, std::vector<uint32_t>& identifiers, std::string& error) {
    error = version.empty() ? "The version is null or empty" : "";
    // The <= lets the empty part after a trailing separator be read too. For "1." the second pass
    // has start 2 and size 2, and reports location 2.
    for (std::size_t start = 0; error.empty() && start <= version.size();) {
        const std::size_t end = std::min(version.find(separator, start), version.size());
        const std::string_view part = version.substr(start, end - start);
        // The entry is added before it is read, so the size of the list is the location counted
        // from 1. A failed part leaves its entry behind.
        if (!ReadNumber(part, identifiers.emplace_back()))
            error = DescribeFault(version, identifiers.size(), part);
        start = end + 1;
    }
    return error.empty();
}

} // namespace

Version::Version(const std::vector<uint32_t>& numericIdentifiers) : m_numericIdentifiers(numericIdentifiers) {
    if (m_numericIdentifiers.empty()) m_numericIdentifiers.push_back(0);
    for (const uint32_t identifier : m_numericIdentifiers) {
        // The text is empty only before the first number, so 1, 10 and 2 become 1.10.2 with no
        // separator at either end.
        if (!m_version.empty()) m_version.push_back(separator);
        m_version.append(platform::ToText(identifier));
    }
}

Version::Version(std::string_view version) {
    std::string error;
    if (ReadIdentifiers(version, m_numericIdentifiers, error)) {
        m_version = version;
        return;
    }
    // Drops the numbers read before the fault. Otherwise "3.x" would have no text but still
    // compare as 3.
    m_numericIdentifiers.clear();
    PQOutput::LogError(error);
}

bool Version::IsVersionStringValid(std::string_view versionString, std::string& error) {
    std::vector<uint32_t> identifiers;
    return ReadIdentifiers(versionString, identifiers, error);
}

std::strong_ordering operator<=>(const Version& a, const Version& b) {
    const auto identifier = [](const Version& version, std::size_t prefix) {
        return prefix < version.m_numericIdentifiers.size() ? version.m_numericIdentifiers[prefix] : 0;
    };
    const std::size_t count = std::max(a.m_numericIdentifiers.size(), b.m_numericIdentifiers.size());
    for (std::size_t i = 0; i < count; ++i) {
        // The first difference decides, and it is numeric: 1.10 is above 1.9. For 1.2 and 1.2.1
        // the third step compares 0 with 1.
        if (const auto order = identifier(a, i) <=> identifier(b, i); order != 0) return order;
    }
    return std::strong_ordering::equal;
}

} // namespace Zephrun
