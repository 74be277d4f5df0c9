#pragma once

#include "debug/menu/DebugButton.h"
#include "shell/CharacterDefines.h"

namespace Zephrun {

// Leaves only Velko in the team.
class DebugResetToOneChar : public DebugButton {
    REFLECTED
public:
    void Click() override;
};

class DebugUnlockCharsHandler : public DebugButton {
    REFLECTED
public:
    void Click() override;
};

// The base class of the switches for one character. Their texts follow the profile, because the other buttons
// of the menu change it as well.
class DebugCharacterToggle : public DebugToggle {
    REFLECTED
protected:
    using Type = CharacterDefines::Type;
    enum class State { None, Owned, Affordable, Unaffordable };

    DebugCharacterToggle(Type type, int32_t cost) : charType(type), characterCostKorrinRings(cost) {}

    void OnFrame() override;
    State CurrentState() const;

    const Type charType;
    const int32_t characterCostKorrinRings; // in premium rings

private:
    State m_shownState = State::None;
};

// Locks the character, or unlocks it for free.
class DebugLockToggle : public DebugCharacterToggle {
    REFLECTED
protected:
    explicit DebugLockToggle(Type type, std::string_view offer = {})
        : DebugCharacterToggle(type, 0), m_offer(offer) {}

    void ChangeState() override;
    std::string TextForState() const override;

private:
    const std::string_view m_offer; // ends the text while the character is locked
};

// Sells the character for premium rings, or takes it back for the same price.
class DebugPurchaseToggle : public DebugCharacterToggle {
    REFLECTED
protected:
    using DebugCharacterToggle::DebugCharacterToggle;

    void ChangeState() override;
    std::string TextForState() const override;
};

class ToggleVELKOLockButtonHandler : public DebugLockToggle {
    REFLECTED
public:
    ToggleVELKOLockButtonHandler() : DebugLockToggle(Type::Velko) {}
};

class ToggleFENLOLockButtonHandler : public DebugLockToggle {
    REFLECTED
public:
    ToggleFENLOLockButtonHandler() : DebugLockToggle(Type::Fenlo, " - for FREE!!!") {}
};

class ToggleBRAKKALockButtonHandler : public DebugLockToggle {
    REFLECTED
public:
    ToggleBRAKKALockButtonHandler() : DebugLockToggle(Type::Brakka, " - for FREE!!!") {}
};

class TogglePELLALockButtonHandler : public DebugLockToggle {
    REFLECTED
public:
    TogglePELLALockButtonHandler() : DebugLockToggle(Type::Pella) {}
};

class ToggleWYNDIELockButtonHandler : public DebugLockToggle {
    REFLECTED
public:
    ToggleWYNDIELockButtonHandler() : DebugLockToggle(Type::Wyndie) {}
};

class ToggleBRAKKAPurchaseButtonHandler : public DebugPurchaseToggle {
    REFLECTED
public:
    ToggleBRAKKAPurchaseButtonHandler() : DebugPurchaseToggle(Type::Brakka, 10) {}
};

class ToggleFENLOPurchaseButtonHandler : public DebugPurchaseToggle {
    REFLECTED
public:
    ToggleFENLOPurchaseButtonHandler() : DebugPurchaseToggle(Type::Fenlo, 20) {}
};

} // namespace Zephrun
