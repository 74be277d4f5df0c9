#include "screens/sprites/SpriteSelectPage.h"

#include "presentation/tutorial/FTUEManager.h"
#include "profile/PlayerStateWriter.h"

namespace Zephrun {

bool SpriteSelectPage::HasEquippedSprite() const {
    return std::ranges::any_of(m_spriteSlots, [this](int32_t index) { return SpriteAt(index) != nullptr; });
}

// The player may have equipped a sprite earlier, or have lost the one that the tutorial gave.
void SpriteSelectPage::ResumeTutorial() const {
    using enum FTUEManager::Phase;
    if (!FTUEManager::IsPhaseActive(FTUE_Sprite_Equip_First_sprite)) return;
    if (HasEquippedSprite()) return FTUEManager::CompletePhase(FTUE_Sprite_Equip_First_sprite, false);
    if (HasSprites() || FTUEManager::IsPhaseActive(FTUE_Sprite_Get_First_Drop)) return;
    PlayerStateWriter writer("FTUE another first sprite");
    FTUEManager::ActivatePhases(static_cast<int32_t>(FTUE_Sprite_Get_First_Drop), writer);
    writer.Dispose();
}

// While no sprite is equipped, the tutorial points at the selected one's button, or else at the first sprite.
void SpriteSelectPage::PointAtSprite() {
    Object::Destroy(m_pointer.Get());
    m_pointer = nullptr;
    using enum FTUEManager::Phase;
    if (!FTUEManager::IsAnyPhaseActive(FTUE_Sprite_Equip_First_sprite | FTUE_Run_With_Sprite) ||
        HasEquippedSprite() || m_evolvePanelActive)
        return;
    const bool isSelected = SpriteAt(m_selectedGridIndex) != nullptr;
    const Object* pointer = (isSelected ? m_equipPointer : m_spritePointer).Get();
    const int32_t gridIndex = isSelected ? m_selectedGridIndex : 0;
    SpriteGridItem* cell = GridItem(gridIndex);
    if (pointer && cell && SpriteAt(gridIndex)) m_pointer = &pointer->Copy(&cell->Owner());
}

} // namespace Zephrun
