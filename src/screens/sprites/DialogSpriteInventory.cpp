/*
 * Fills one dialog for three kinds of question. The helper hands a DisplayProperties to the dialog
 * system, SetProperties copies it into the members, and UpdateDisplayMode raises the event list of
 * the mode and writes the values to the bound properties. The callback waits in its member until
 * OnConfirmed runs it.
 */
#include "screens/sprites/DialogSpriteInventory.h"

#include "platform/drawing/pictures/Picture.h"
#include "shell/text/PQLocalisedString.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/DialogSystem.h"

namespace Zephrun {

DESCRIBE(DialogSpriteInventory, Component, OnShow, OnConfirmed, m_row, m_spriteConfirmationLabel,
         m_spriteImage, m_spriteLevelContent, m_spriteOneUseContent, m_spriteLevel, m_spriteName,
         m_spriteAbility, m_spriteSalePrice, m_OnEnableSpriteConfirm, m_OnEnableSlotConfirm,
         m_OnEnableRowConfirm)

void DialogSpriteInventory::SetProperties(const DisplayProperties& properties) {
    m_confirmCallback = properties.m_confirmationCallback;
    m_displayMode = properties.m_displayMode;
    m_price = properties.m_price;
    m_image = properties.m_image;
    m_level = properties.m_level;
    m_row = properties.m_row;
    m_name = properties.m_name;
    m_ability = properties.m_ability;
    m_salePrice = properties.m_salePrice;
    // Has to come last, because it works from the members set above and not from the argument.
    UpdateDisplayMode();
}

void DialogSpriteInventory::OnConfirmed() {
    // The member is emptied before the call, so a second tap finds nothing to run. A callback that
    // is set during the call is not wiped afterwards.
    if (const ConfirmOperation callback = std::exchange(m_confirmCallback, {})) callback();
}

void DialogSpriteInventory::UpdateDisplayMode() {
    switch (m_displayMode) {
    case Mode::RowConfirmation:
        m_OnEnableRowConfirm.Raise();
        break;
    case Mode::SlotConfirmation:
        m_OnEnableSlotConfirm.Raise();
        break;
    // SpriteConfirmation ends up here, as does a value that the enum does not name.
    default:
        m_OnEnableSpriteConfirm.Raise();
    }
    if (m_spriteConfirmationLabel) {
        m_spriteConfirmationLabel->FormatStringOnStart(m_price);
        m_spriteConfirmationLabel->UpdateTarget(PQLocalisedString::State::Start);
    }
    m_spriteImage.Set(m_image);
    // Level 3 shows the level content and writes 3; level 0 shows the one-use content and leaves
    // m_spriteLevel unwritten.
    const bool hasLevel = m_level != 0;
    m_spriteLevelContent.Set(hasLevel);
    m_spriteOneUseContent.Set(!hasLevel);
    if (hasLevel) m_spriteLevel.Set(m_level);
    m_spriteName.Set(m_name);
    m_spriteAbility.Set(m_ability);
    m_spriteSalePrice.Set(m_salePrice);
}

void DialogSpriteInventoryHelper::OpenDialogSpriteInventory(
    const DialogSpriteInventory::DisplayProperties& displayProperties) {
    DialogSystem::Instance()->ShowPage(DialogPageIdentifier::sprite_inventory_popups,
                                       Value::Of(displayProperties));
}

} // namespace Zephrun
