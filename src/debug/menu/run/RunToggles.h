#pragma once

#include "debug/menu/DebugButton.h"

namespace Zephrun {

// The switches of the debug menu's tab "Run". None of them is saved; a restart of the game resets them.

// Protects runners from hits, falls and gaps.
class ToggleInvincibilityHandler : public DebugToggle {
    REFLECTED
protected:
    void ChangeState() override;
    std::string TextForState() const override;
};

// Makes runs play themselves, without ever staying at the top difficulty.
class ToggleResetDifficultyHelper : public DebugToggle {
    REFLECTED
protected:
    void ChangeState() override;
    std::string TextForState() const override;
};

// Steps through fixed frame rates.
class ToggleFPSDebug : public DebugToggle {
    REFLECTED
public:
    enum class FPSDebugType : int32_t {
        Default = 0,
        Lock_To_60 = 1,
        Lock_To_30 = 2,
        Lock_To_20 = 3,
        Noof = 4
    };

protected:
    void ChangeState() override;
    std::string TextForState() const override;
};

class ToggleGyroDebug : public DebugToggle {
    REFLECTED
protected:
    void ChangeState() override;
    std::string TextForState() const override;
};

// --- These change nothing in this edition ---

// Only shows whether the gameplay tutorial is in progress.
class ToggleTutorialButtonHandler : public DebugToggle {
    REFLECTED
protected:
    void ChangeState() override {}
    std::string TextForState() const override;
};

class ToggleHUDInvisibleHandler : public DebugToggle {
    REFLECTED
protected:
    void ChangeState() override {}
    std::string TextForState() const override { return {}; }
};

class ToggleTestGrapplex : public Component {
    REFLECTED
public:
    void Toggle() {}
};

class DebugSmashMode : public Component {
    REFLECTED
public:
    void TriggerSmashMode() {}
};

} // namespace Zephrun
