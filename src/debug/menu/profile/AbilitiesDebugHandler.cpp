/*
 * Lets a developer step through the characters and raise or lower the upgrade level of the
 * selected one. The buttons change either the selection or the profile and then call Refresh,
 * which rewrites the texts and records the level they show. OnFrame compares that record with the
 * profile, so a change made elsewhere also reaches the page.
 */
#include "debug/menu/profile/AbilitiesDebugHandler.h"

#include "platform/interface/Button.h"
#include "platform/interface/Text.h"
#include "platform/text/Format.h"
#include "profile/PlayerStateWriter.h"
#include "profile/characters/CharacterAbilityLevels.h"
#include "ui/widgets/OptionalParts.h"

namespace Zephrun {

DESCRIBE(AbilitiesDebugHandler, Component, HasCharacter, CharacterPicture, m_decreaseAbility,
         m_increaseAbility, m_toggleSlot1, m_toggleSlot2, m_decreaseChar, m_increaseChar,
         m_selectedCharacterText, m_UpgradableLevelText, m_BonusSlot1StatusText, m_BonusSlot2StatusText,
         m_selectedCharacter)

void AbilitiesDebugHandler::OnCreate() {
    Component::OnCreate();
    const auto listen = [this](const Ref<Button>& button, void (AbilitiesDebugHandler::*operation)()) {
        // A button that the layout leaves out is skipped.
        if (button) button->onClick.Add(this, operation);
    };
    listen(m_decreaseAbility, &AbilitiesDebugHandler::OnDecreaseUpgradableClicked);
    listen(m_increaseAbility, &AbilitiesDebugHandler::OnIncreaseUpgradableClicked);
    listen(m_toggleSlot1, &AbilitiesDebugHandler::OnToggleSlot1Clicked);
    listen(m_toggleSlot2, &AbilitiesDebugHandler::OnToggleSlot2Clicked);
    listen(m_decreaseChar, &AbilitiesDebugHandler::OnDecreaseCharClicked);
    listen(m_increaseChar, &AbilitiesDebugHandler::OnIncreaseCharClicked);
    // Starts on a real character, as the field's default is None.
    m_selectedCharacter = Type::Velko;
    Refresh();
}

// The server may replace the profile while the page is open.
void AbilitiesDebugHandler::OnFrame() {
    const CharacterAbilityLevels* abilities = CharacterAbilityLevels::Instance();
    // Only a differing level causes a refresh, so the texts are not rewritten on every frame.
    if (abilities && abilities->GetUpgradableLevel(m_selectedCharacter) != m_shownLevel) Refresh();
}

void AbilitiesDebugHandler::Refresh() {
    const CharacterAbilityLevels* abilities = CharacterAbilityLevels::Instance();
    // Without the ability levels the texts and m_shownLevel stay as they were.
    if (!abilities) return;
    m_shownLevel = abilities->GetUpgradableLevel(m_selectedCharacter);
    SetPartText(m_selectedCharacterText, EnumName(m_selectedCharacter));
    SetPartText(m_UpgradableLevelText, ToText(m_shownLevel));
    for (const Ref<Text>& status : {m_BonusSlot1StatusText, m_BonusSlot2StatusText})
        SetPartText(status, "No bonus ability found");
}

int32_t AbilitiesDebugHandler::AdjustValue(int32_t value, int32_t step, int32_t count) {
    // In C++ the remainder takes the sign of the dividend, hence the correction below. With count
    // 6, value 0 and step -1, the remainder is -1 and the result 5; value 5 and step 1 give 0.
    const int32_t rest = (value + step) % count;
    return rest < 0 ? rest + count : rest;
}

// Only the step forward stops at None.
void AbilitiesDebugHandler::SelectCharacter(int32_t step) {
    // Reads the selection at each call, so a second call goes on from where the first one ended.
    const auto next = [&] {
        constexpr auto count = static_cast<int32_t>(CharacterDefines::TypeCount);
        return static_cast<Type>(AdjustValue(static_cast<int32_t>(m_selectedCharacter), step, count));
    };
    m_selectedCharacter = next();
    // Stepping back from the first character lands on None, and this further step wraps around to
    // the last one.
    if (step < 0 && m_selectedCharacter == Type::None) m_selectedCharacter = next();
    Refresh();
}

void AbilitiesDebugHandler::OnIncreaseUpgradableClicked() {
    CharacterAbilityLevels* abilities = CharacterAbilityLevels::Instance();
    // Checked before the writer opens, so a refused upgrade leaves no transaction.
    if (!abilities || !abilities->CanUpgrade(m_selectedCharacter)) return;
    PlayerStateWriter writer("Increase Upgrade");
    abilities->UpgradableLevel_Increase(writer, m_selectedCharacter);
    writer.Dispose();
    Refresh();
}

void AbilitiesDebugHandler::OnDecreaseUpgradableClicked() {
    CharacterAbilityLevels* abilities = CharacterAbilityLevels::Instance();
    // Level 0 is the lowest that this button can reach.
    if (!abilities || abilities->GetUpgradableLevel(m_selectedCharacter) <= 0) return;
    PlayerStateWriter writer("Decrease Upgrade");
    abilities->UpgradableLevel_Decrease(writer, m_selectedCharacter);
    writer.Dispose();
    Refresh();
}

} // namespace Zephrun
