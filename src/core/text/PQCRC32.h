#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <string_view>

namespace Zephrun {

// Hashes strings to 32-bit identifiers. Files, servers and tables store these values, so the
// algorithm must never change: it is the reflected CRC-32 without the final inversion, over the low
// byte of each UTF-16 unit.
class PQCRC32 {
public:
    enum class Case { Upper = 0, Lower = 1, AsIs = 2 };

    static constexpr uint32_t Polynomial = 0xEDB88320;
    static constexpr uint32_t CRCSeed = 0xFFFFFFFF;
    static constexpr int TableSize = 256;

    // An empty input hashes to 0.
    static constexpr uint32_t Generate(std::string_view crcSource, Case stringCase = Case::Upper);
    static constexpr uint32_t Generate(std::span<const uint8_t> crcSource);

    static constexpr int32_t GenerateInt(std::string_view crcSource, Case stringCase = Case::Upper) {
        return static_cast<int32_t>(Generate(crcSource, stringCase));
    }

private:
    static constexpr std::array<uint32_t, TableSize> InitialiseTable();
    static uint32_t GenerateNonAscii(std::string_view crcSource, Case stringCase);

    static const std::array<uint32_t, TableSize> s_table;
};

constexpr std::array<uint32_t, PQCRC32::TableSize> PQCRC32::InitialiseTable() {
    std::array<uint32_t, TableSize> table{};
    for (uint32_t i = 0; i < TableSize; ++i) {
        uint32_t entry = i;
        for (int step = 0; step < 8; ++step) entry = entry & 1 ? entry >> 1 ^ Polynomial : entry >> 1;
        table[i] = entry;
    }
    return table;
}

inline constexpr std::array<uint32_t, PQCRC32::TableSize> PQCRC32::s_table = InitialiseTable();

constexpr uint32_t PQCRC32::Generate(std::string_view crcSource, Case stringCase) {
    if (crcSource.empty()) return 0;
    uint32_t hash = CRCSeed;
    for (char character : crcSource) {
        if (character & 0x80) return GenerateNonAscii(crcSource, stringCase);
        if (stringCase == Case::Upper && character >= 'a' && character <= 'z') character -= 'a' - 'A';
        if (stringCase == Case::Lower && character >= 'A' && character <= 'Z') character += 'a' - 'A';
        hash = s_table[(hash ^ character) & 0xFF] ^ hash >> 8;
    }
    return hash;
}

constexpr uint32_t PQCRC32::Generate(std::span<const uint8_t> crcSource) {
    if (crcSource.empty()) return 0;
    uint32_t hash = CRCSeed;
    for (uint8_t byte : crcSource) hash = s_table[(hash ^ byte) & 0xFF] ^ hash >> 8;
    return hash;
}

} // namespace Zephrun
