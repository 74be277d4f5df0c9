#pragma once

#include "ui/pages/DialogPage.h"

namespace Zephrun {

// Sells the second and the third slot for companion sprites.
// PENDING: SpriteSlot. Placeholder: it has no page.
class SpriteSlot : public DialogPage {
    REFLECTED
public:
    // Call this before the dialog is shown. `slotObj` has the slot's image, which shows the slot's lock.
    void PrepareDialog(int32_t slotNum, Object* slotObj);

private:
    int32_t m_slot = -1;
    Ref<Object> m_SlotObject;
};

} // namespace Zephrun
