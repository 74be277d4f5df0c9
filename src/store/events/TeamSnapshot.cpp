#include "store/events/TeamSnapshot.h"

#include "core/values/Saturating.h"
#include "profile/PlayerState.h"
#include "profile/SpriteInventory.h"
#include "profile/ladder/ProgressLadderManager.h"
#include "runner/character/Team.h"
#include "store/vip/VipManager.h"

namespace Zephrun {
namespace {

using SnapshotField = TeamSnapshot::BitPack::Field;

constexpr int32_t snapshotVersion = 1;
constexpr int32_t bitsPerWord = 64;
constexpr float stepsPerLevel = 10;

// The fields of the three slots follow each other.
SnapshotField FieldOfSlot(SnapshotField first, int32_t slot) {
    return static_cast<SnapshotField>(static_cast<int32_t>(first) + slot);
}

float LevelWithTenths(const PlayerState& profile) {
    const int32_t level = profile.GetXPLevel();
    const int32_t start = ProgressLadderManager::GetStartOfLevel(level);
    const int32_t end = ProgressLadderManager::GetXpForLevel(level);
    const double fraction = end > start ? static_cast<double>(profile.XP - start) / (end - start) : 0;
    const auto tenths = static_cast<float>(std::floor(fraction * stepsPerLevel));
    return std::max(1.0f, static_cast<float>(level) + tenths / stepsPerLevel);
}

} // namespace

// The server stores these words, so a change needs a new format version.
const TeamSnapshot::PackFormat TeamSnapshot::format1{{{SnapshotField::Version, 3},
                                                      {SnapshotField::VipFlag, 1},
                                                      {SnapshotField::Flags, 4},
                                                      {SnapshotField::Level, 12},
                                                      {SnapshotField::CharacterSlot0, 6},
                                                      {SnapshotField::CharacterSlot1, 6},
                                                      {SnapshotField::CharacterSlot2, 6},
                                                      {SnapshotField::CharacterSlotLevel0, 6},
                                                      {SnapshotField::CharacterSlotLevel1, 6},
                                                      {SnapshotField::CharacterSlotLevel2, 6},
                                                      {SnapshotField::SpriteSlot0, 8},
                                                      {SnapshotField::SpriteSlot1, 8},
                                                      {SnapshotField::SpriteSlot2, 8},
                                                      {SnapshotField::SpriteSlotLevel0, 5},
                                                      {SnapshotField::SpriteSlotLevel1, 5},
                                                      {SnapshotField::SpriteSlotLevel2, 5}}};

// --- The bit buffer ---

TeamSnapshot::BitPackBuffer::BitPackBuffer(const PackFormat& packFormat, int64_t data0, int64_t data1)
    : format(packFormat), data{data0, data1} {
    int32_t usedBits = 0;
    int32_t word = 0;
    for (size_t i = 0; i < format.size(); ++i) {
        if (usedBits + format[i].bits > bitsPerWord) {
            usedBits = 0;
            ++word;
        }
        bitShift[i] = usedBits;
        dataIndex[i] = word;
        usedBits += format[i].bits;
    }
}

void TeamSnapshot::BitPackBuffer::write(BitPack::Field field, int32_t value) {
    const auto i = static_cast<size_t>(field);
    data[dataIndex[i]] |= static_cast<int64_t>((static_cast<uint64_t>(value) & MaskOf(i)) << bitShift[i]);
}

int32_t TeamSnapshot::BitPackBuffer::read(BitPack::Field field) const {
    const auto i = static_cast<size_t>(field);
    return static_cast<int32_t>((static_cast<uint64_t>(data[dataIndex[i]]) >> bitShift[i]) & MaskOf(i));
}

// --- The snapshot ---

void TeamSnapshot::SnapshotCurrentTeam() {
    *this = {};
    const PlayerState& profile = *PlayerState::Instance();
    const Team* team = Team::Instance();
    m_hasVIP = VipManager::IsVip();
    m_level = LevelWithTenths(profile);
    for (int32_t slot = 0; slot < MAX_SLOTS; ++slot) {
        if (team) m_characterSlot[slot] = team->GetCharacterType(static_cast<TrackPiece::Lane>(slot));
        if (m_characterSlot[slot] != CharacterDefines::Type::None)
            m_characterSlotLevel[slot] = profile.GetCharacterState(m_characterSlot[slot]);

        const SpriteInstance* sprite = SpriteInventory::GetSpriteInSlot(slot);
        if (!sprite) sprite = SpriteInventory::GetRunningSpriteInSlot(slot);
        if (!sprite) continue;
        m_spriteSlot[slot] = sprite->Parent().UniqueId();
        m_spriteSlotLevel[slot] = sprite->GetAbstractLevel();
    }
}

PlayerSnapshot TeamSnapshot::toServerSnapshot() const {
    using enum BitPack::Field;
    BitPackBuffer buffer(format1, 0, 0);
    buffer.write(Version, snapshotVersion);
    buffer.write(VipFlag, m_hasVIP);
    buffer.write(Level, SaturatingCast<int32_t>(std::nearbyint((m_level - 1) * stepsPerLevel)));
    for (int32_t slot = 0; slot < MAX_SLOTS; ++slot) {
        buffer.write(FieldOfSlot(CharacterSlot0, slot), static_cast<int32_t>(m_characterSlot[slot]));
        buffer.write(FieldOfSlot(CharacterSlotLevel0, slot), m_characterSlotLevel[slot]);
        buffer.write(FieldOfSlot(SpriteSlot0, slot), m_spriteSlot[slot]);
        buffer.write(FieldOfSlot(SpriteSlotLevel0, slot), m_spriteSlotLevel[slot]);
    }
    PlayerSnapshot snapshot;
    snapshot.m_playerData1 = buffer.Data()[0];
    snapshot.m_playerData2 = buffer.Data()[1];
    return snapshot;
}

TeamSnapshot TeamSnapshot::fromServerSnapshot(const PlayerSnapshot& snapshot) {
    const BitPackBuffer buffer(format1, snapshot.m_playerData1, snapshot.m_playerData2);
    TeamSnapshot team;
    team.fromPackedBuffer(buffer.read(BitPack::Field::Version), buffer);
    return team;
}

void TeamSnapshot::fromPackedBuffer(int32_t version, const BitPackBuffer& buffer) {
    using enum BitPack::Field;
    if (version != snapshotVersion) return;
    m_hasVIP = buffer.read(VipFlag) == 1;
    m_level = static_cast<float>(buffer.read(Level)) / stepsPerLevel + 1;
    for (int32_t slot = 0; slot < MAX_SLOTS; ++slot) {
        m_characterSlot[slot] =
            static_cast<CharacterDefines::Type>(buffer.read(FieldOfSlot(CharacterSlot0, slot)));
        m_characterSlotLevel[slot] = buffer.read(FieldOfSlot(CharacterSlotLevel0, slot));
        m_spriteSlot[slot] = buffer.read(FieldOfSlot(SpriteSlot0, slot));
        m_spriteSlotLevel[slot] = buffer.read(FieldOfSlot(SpriteSlotLevel0, slot));
    }
}

int32_t TeamSnapshot::XP() const {
    const int32_t start = ProgressLadderManager::GetStartOfLevel(XPLevel());
    const int32_t end = ProgressLadderManager::GetXpForLevel(XPLevel());
    const float fraction = m_level - static_cast<float>(XPLevel());
    return start + SaturatingCast<int32_t>(std::floor(fraction * static_cast<float>(end - start)));
}

float TeamSnapshot::GlobalMultiplier() const {
    return ProgressLadderManager::GetGlobalMultiplierForLevel(XPLevel());
}

} // namespace Zephrun
