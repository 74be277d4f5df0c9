#pragma once

#include "server/records/TransactionAttachments.h"
#include "shell/CharacterDefines.h"

#include <array>
#include <span>

namespace Zephrun {

// The team that a run started with. It travels with the run's score, packed into two 64-bit words, so that
// leaderboards can show it.
class TeamSnapshot {
public:
    static constexpr int32_t MAX_SLOTS = 3;

    // One field of a packed format.
    struct BitPack {
        enum class Field : int32_t {
            Version,
            VipFlag,
            Flags,
            Level,
            CharacterSlot0,
            CharacterSlot1,
            CharacterSlot2,
            CharacterSlotLevel0,
            CharacterSlotLevel1,
            CharacterSlotLevel2,
            SpriteSlot0,
            SpriteSlot1,
            SpriteSlot2,
            SpriteSlotLevel0,
            SpriteSlotLevel1,
            SpriteSlotLevel2
        };
        static constexpr size_t FieldCount = 16;

        Field field;
        int32_t bits;
    };
    // Lists the fields in the order of their enumeration.
    using PackFormat = std::array<BitPack, BitPack::FieldCount>;

    // Places the fields of a format in two words. A field never spans both words.
    class BitPackBuffer {
    public:
        BitPackBuffer(const PackFormat& packFormat, int64_t data0, int64_t data1);

        // Keeps only the low bits of a value that is too large. The field must still be zero.
        void write(BitPack::Field field, int32_t value);
        int32_t read(BitPack::Field field) const;
        const std::array<int64_t, 2>& Data() const { return data; }

    private:
        uint64_t MaskOf(size_t field) const { return (uint64_t{1} << format[field].bits) - 1; }

        std::array<int32_t, BitPack::FieldCount> bitShift{};
        std::array<int32_t, BitPack::FieldCount> dataIndex{};
        const PackFormat& format;
        std::array<int64_t, 2> data;
    };

    static const PackFormat format1;

    void SnapshotCurrentTeam();
    PlayerSnapshot toServerSnapshot() const;
    // Returns an empty team at level 1 if the words have an unknown format.
    static TeamSnapshot fromServerSnapshot(const PlayerSnapshot& snapshot);

    // Slots are numbered from 0 to 2; characters from left to right.
    CharacterDefines::Type CharacterForSlot(int32_t slot) const { return m_characterSlot.at(slot); }
    int32_t CharacterLevelForSlot(int32_t slot) const { return m_characterSlotLevel.at(slot); }
    // Returns the sprite's unique id, or 0.
    int32_t SpriteForSlot(int32_t slot) const { return m_spriteSlot.at(slot); }
    int32_t SpriteLevelForSlot(int32_t slot) const { return m_spriteSlotLevel.at(slot); }

    bool HasVip() const { return m_hasVIP; }
    // The level plus tenths of the way to the next one; at least 1.
    float XPLevelFloat() const { return m_level; }
    int32_t XPLevel() const { return static_cast<int32_t>(m_level); }
    // An estimate, because only tenths of a level are stored.
    int32_t XP() const;
    float GlobalMultiplier() const;

private:
    void fromPackedBuffer(int32_t version, const BitPackBuffer& buffer);

    std::array<CharacterDefines::Type, MAX_SLOTS> m_characterSlot{};
    std::array<int32_t, MAX_SLOTS> m_characterSlotLevel{};
    std::array<int32_t, MAX_SLOTS> m_spriteSlot{};
    std::array<int32_t, MAX_SLOTS> m_spriteSlotLevel{};
    bool m_hasVIP = false;
    float m_level = 1;
};

} // namespace Zephrun
