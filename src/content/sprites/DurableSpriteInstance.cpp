#include "content/sprites/DurableSpriteInstance.h"

#include "content/sprites/SpriteData.h"
#include "content/sprites/SpriteDatabase.h"
#include "core/events/PQEventDispatch.h"
#include "profile/PlayerStateWriter.h"
#include "profile/PlayerStats.h"

namespace Zephrun {

DurableSpriteInstance::DurableSpriteInstance(DurableSprite& parent, SpriteBehaviour* behaviour,
                                             DurableSpriteData initData)
    : SpriteInstance(parent, behaviour) {
    SetLevel(initData.m_level);
}

// --- The level ---

bool DurableSpriteInstance::IsInEvolveLevel() const {
    return m_level == DurableSprite::EvolveToTeenLevel || m_level == DurableSprite::EvolveToAdultLevel;
}

bool DurableSpriteInstance::EvolvedLastLevel() const {
    return m_level == DurableSprite::TeenLevelStart || m_level == DurableSprite::AdultLevelStart;
}

const DurableSprite::Recipe* DurableSpriteInstance::GetEvolveRecipe() const {
    if (IsAdult(false)) return nullptr;
    return HasEvolved() ? &Parent().GetAdultEvolveRecipe() : &Parent().GetTeenEvolveRecipe();
}

int32_t DurableSpriteInstance::GetAwardedXPForCurrentLevel() const {
    if (m_level == DurableSprite::TeenLevelStart) return Parent().FirstEvolveAwardedXP();
    if (m_level == DurableSprite::AdultLevelStart) return Parent().SecondEvolveAwardedXP();
    return IsAtMaxLevel() ? Parent().MaxLevelAwardedXP() : 0;
}

int32_t DurableSpriteInstance::RingBreakdownValue() const {
    const auto* prices = Parent().Get<SpriteSellPrices>();
    return prices ? prices->GetDurableSellPrice(m_level)
                  : SpriteDatabase::GetDefaultDurableSpritePrice(m_level);
}

std::string DurableSpriteInstance::EffectStringAt(Level level) const {
    const auto* data = Parent().Get<SpriteUIData>();
    return data ? data->GetDurableEffectString(level) : std::string();
}

std::shared_ptr<Picture> DurableSpriteInstance::DisplayImageEvolved() const {
    return HasEvolved() ? Parent().DisplayImageAdult() : Parent().DisplayImageTeen();
}

// --- Upgrades ---

void DurableSpriteInstance::Upgrade() {
    Upgrade(std::bind_front(&DurableSpriteInstance::CompleteUpgrade,
                            std::static_pointer_cast<DurableSpriteInstance>(shared_from_this())));
}

void DurableSpriteInstance::Upgrade(const Vendor::OnPurchaseComplete& callback) const {
    Vendor::AttemptPurchase(Vendor::ProductNames::SpriteUpgradeProductName, GetAbstractLevel(), true,
                            callback);
}

void DurableSpriteInstance::EvolvePayInRings(const Vendor::OnPurchaseComplete& callback) const {
    if (IsInEvolveLevel()) Upgrade(callback);
}

bool DurableSpriteInstance::CompleteUpgrade(bool success, PlayerStateWriter* writer, Vendor::VendorContext*) {
    if (!success) return true;
    const Level oldLevel = std::exchange(m_level, GetNextLevel());
    if (OnChangedFunc) OnChangedFunc(*writer);
    if (const int32_t xp = GetAwardedXPForCurrentLevel(); xp > 0) writer->PlayerState.AddXP(xp);
    if (EvolvedLastLevel())
        PlayerStats::IncreaseStatBy(PlayerStats::GenericStat::SpritesEvolved, 1);
    else if (IsAtMaxLevel() && m_level != oldLevel)
        PlayerStats::IncreaseStatBy(PlayerStats::GenericStat::SpritesFullyEvolved, 1);
    PQEventDispatch::GenerateEvent(EventNames::OnEvolveSprite);
    return true;
}

void DurableSpriteInstance::Reset(PlayerStateWriter& writer) {
    m_level = Level::Level1;
    if (OnChangedFunc) OnChangedFunc(writer);
}

} // namespace Zephrun
