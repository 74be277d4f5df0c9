#pragma once

#include "content/sprites/DurableSprite.h"
#include "content/sprites/SpriteInstance.h"
#include "store/Vendor.h"

namespace Zephrun {

// The state that a durable sprite starts with.
struct DurableSpriteData {
    DurableSprite::Level m_level = DurableSprite::Level::Level1;

    void UnpackData(int32_t packedState) { m_level = static_cast<DurableSprite::Level>(packedState); }
};

// An owned sprite that has a level, and is upgraded and evolved through the store.
class DurableSpriteInstance : public SpriteInstance {
public:
    using Level = DurableSprite::Level;

    DurableSpriteInstance(DurableSprite& parent, SpriteBehaviour* behaviour, DurableSpriteData initData);

    const DurableSprite& Parent() const {
        return static_cast<const DurableSprite&>(SpriteInstance::Parent());
    }

    // --- The level ---

    Level GetLevel() const { return m_level; }
    // Clamps the level, because it may come from a save or from the server. Does not write to the profile.
    void SetLevel(Level level) { m_level = DurableSprite::ClampLevel(static_cast<int32_t>(level)); }
    // The highest level is its own next level.
    Level GetNextLevel() const { return DurableSprite::ClampLevel(GetAbstractLevel() + 1); }
    static constexpr int32_t NumLevelsThisPhase() { return 5; }
    int32_t PositionInPhase() const { return GetAbstractLevel() % NumLevelsThisPhase(); }
    bool IsChild(bool orOlder) const { return orOlder || !HasEvolved(); }
    bool IsTeen(bool orOlder) const { return HasEvolved() && (orOlder || !IsAdult(false)); }
    bool IsAdult(bool /*orOlder*/) const { return m_level >= DurableSprite::AdultLevelStart; }
    bool IsAtMaxLevel() const { return m_level == Level::Level15; }
    // True if the next upgrade is an evolution.
    bool IsInEvolveLevel() const;
    // True if the last upgrade was an evolution.
    bool EvolvedLastLevel() const;
    bool HasEvolved() const { return m_level >= DurableSprite::TeenLevelStart; }
    // The recipe of the next evolution, or null for an adult.
    const DurableSprite::Recipe* GetEvolveRecipe() const;
    int32_t GetAwardedXPForCurrentLevel() const;

    // --- Upgrades ---

    // Buys the next level.
    void Upgrade();
    // Starts the purchase. The callback must call CompleteUpgrade.
    void Upgrade(const Vendor::OnPurchaseComplete& callback) const;
    // The same, but does nothing unless the next upgrade is an evolution.
    void EvolvePayInRings(const Vendor::OnPurchaseComplete& callback) const;
    // Raises the level after a successful purchase or grant. Always returns true.
    bool CompleteUpgrade(bool success, PlayerStateWriter* writer, Vendor::VendorContext* context);

    void Reset(PlayerStateWriter& writer) override;
    int32_t PackData() const override { return GetAbstractLevel(); }
    int32_t GetAbstractLevel() const override { return static_cast<int32_t>(m_level); }
    int32_t RingBreakdownValue() const override;
    std::string EffectString() const override { return EffectStringAt(m_level); }
    std::string EffectStringAt(Level level) const;
    std::shared_ptr<Picture> DisplayImage() const override { return Parent().DisplayImage(m_level); }
    std::shared_ptr<Picture> DisplayImageEvolved() const override;
    std::shared_ptr<Picture> ButtonImage() const override { return Parent().ButtonImage(m_level); }

private:
    Level m_level = Level::Level1;
};

} // namespace Zephrun
