#pragma once

#include "core/Platform.h"
#include "shell/CharacterDefines.h"

namespace platform {
class Button;
class Text;
} // namespace platform

namespace Zephrun {

// The page on which developers set the characters' upgrade levels. Characters have no bonus abilities yet, so
// the two buttons for them do nothing.
class AbilitiesDebugHandler : public Component {
    REFLECTED
public:
    using Type = CharacterDefines::Type;

    void OnIncreaseCharClicked() { SelectCharacter(1); }
    void OnDecreaseCharClicked() { SelectCharacter(-1); }
    void OnIncreaseUpgradableClicked();
    void OnDecreaseUpgradableClicked();
    void OnToggleSlot1Clicked() {}
    void OnToggleSlot2Clicked() {}

    // Wraps around, so that the result is from 0 to count - 1.
    static int32_t AdjustValue(int32_t value, int32_t step, int32_t count);

    bool HasCharacter() const { return m_selectedCharacter != Type::None; }
    std::shared_ptr<Picture> CharacterPicture() const {
        return CharacterDefines::GetIcon(m_selectedCharacter);
    }

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    void SelectCharacter(int32_t step);
    void Refresh();

    Ref<Button> m_decreaseAbility;
    Ref<Button> m_increaseAbility;
    Ref<Button> m_toggleSlot1;
    Ref<Button> m_toggleSlot2;
    Ref<Button> m_decreaseChar;
    Ref<Button> m_increaseChar;
    Ref<Text> m_selectedCharacterText;
    Ref<Text> m_UpgradableLevelText;
    Ref<Text> m_BonusSlot1StatusText;
    Ref<Text> m_BonusSlot2StatusText;
    Type m_selectedCharacter = Type::None;
    int32_t m_shownLevel = 0;
};

} // namespace Zephrun
