#pragma once

#include "core/Platform.h"

#include <functional>

namespace platform {
class Picture;
}

namespace Zephrun {

// Asks before a companion sprite is sold, or a slot or a row of the inventory is bought.
// PENDING: DialogSpriteInventory. Placeholder: only its settings exist.
class DialogSpriteInventory {
public:
    enum class Mode : int32_t { SlotConfirmation = 0, RowConfirmation = 1, SpriteConfirmation = 2 };
    using ConfirmOperation = std::function<void()>;

    struct DisplayProperties {
        // Must also close the dialog.
        ConfirmOperation m_confirmationCallback;
        Mode m_displayMode = Mode::SlotConfirmation;
        int32_t m_price = 0;
        std::shared_ptr<platform::Picture> m_image;
        int32_t m_level = 0; // counted from 1; 0 for a sprite without levels
        int32_t m_row = 0;
        std::string m_name;
        std::string m_ability;
        int32_t m_salePrice = 0;
    };
};

// PENDING: DialogSpriteInventoryHelper. The dialog has no page, so nothing opens.
class DialogSpriteInventoryHelper {
public:
    static void
    OpenDialogSpriteInventory(const DialogSpriteInventory::DisplayProperties& /*displayProperties*/) {}
};

} // namespace Zephrun
