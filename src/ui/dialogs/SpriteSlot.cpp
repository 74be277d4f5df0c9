#include "ui/dialogs/SpriteSlot.h"

namespace Zephrun {

DESCRIBE(SpriteSlot, DialogPage)

void SpriteSlot::PrepareDialog(int32_t slotNum, Object* slotObj) {
    m_slot = slotNum;
    m_SlotObject = slotObj;
}

} // namespace Zephrun
