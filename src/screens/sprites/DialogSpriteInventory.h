#pragma once

#include "platform/objects/EventList.h"
#include "ui/binding/PropertyReference.h"

#include <functional>

namespace platform {
class Picture;
}

namespace Zephrun {

class PQLocalisedString;

// Asks before a companion sprite is sold, or a slot or a row of the inventory is bought. To open it, fill in
// a DisplayProperties and pass it to DialogSpriteInventoryHelper.
class DialogSpriteInventory : public Component {
    REFLECTED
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

    void OnShow(const DisplayProperties& settings) { SetProperties(settings); }
    void SetProperties(const DisplayProperties& properties);
    // Calls the callback, but only once.
    void OnConfirmed();

private:
    void UpdateDisplayMode();

    ConfirmOperation m_confirmCallback;
    Mode m_displayMode = Mode::SlotConfirmation;
    int32_t m_price = 0;
    std::shared_ptr<platform::Picture> m_image;
    int32_t m_level = 0;
    int32_t m_row = 0;
    std::string m_name = "Sprite Name";
    std::string m_ability = "Sprite Ability";
    int32_t m_salePrice = 0;

    Ref<PQLocalisedString> m_spriteConfirmationLabel; // its text has a placeholder for the price
    PropertyReference m_spriteImage;
    PropertyReference m_spriteLevelContent;
    PropertyReference m_spriteOneUseContent;
    PropertyReference m_spriteLevel;
    PropertyReference m_spriteName;
    PropertyReference m_spriteAbility;
    PropertyReference m_spriteSalePrice;
    EventList m_OnEnableSpriteConfirm;
    EventList m_OnEnableSlotConfirm;
    EventList m_OnEnableRowConfirm;
};

class DialogSpriteInventoryHelper {
public:
    // The dialog opens over the current one.
    static void OpenDialogSpriteInventory(const DialogSpriteInventory::DisplayProperties& displayProperties);
};

} // namespace Zephrun
