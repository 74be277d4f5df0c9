#pragma once

#include "ui/pages/DialogPage.h"

namespace Zephrun {

// How far the player is after a reset to a preset. For developers.
enum class LevelAdjusType : int32_t { None = 0, Init = 1, Low = 2, Mid = 3, Top = 4 };

// Asks whether to replace the profile by a preset. Confirming it deletes everything and quits the game, and
// the next start applies the preset.
class ZNLevelAdjusDialogs : public DialogPage {
    REFLECTED
public:
    void Show(const Value& parameters) override; // a LevelAdjusType, as a number
    void Close() override;
    void ClickOkay();

private:
    Routine ClearAllData();

    LevelAdjusType m_LevelAdjusType = LevelAdjusType::None;
    bool IsCanQuit = true; // false once the profile is being deleted
};

// The buttons on the landing page that choose a preset.
class ZNMenuMainLevelAdjusController : public Component {
    REFLECTED
public:
    void ShowLevelAdJus() { RefreshButtons(); }
    void SetClickInit() { Choose(LevelAdjusType::Init); }
    void SetClickLow() { Choose(LevelAdjusType::Low); }
    void SetClickMid() { Choose(LevelAdjusType::Mid); }
    void SetClickTop() { Choose(LevelAdjusType::Top); }
    void RefreshButtons();

    // Applies the preset that was chosen before the last restart.
    static void ApplyChosenPreset();

protected:
    void OnCreate() override;

private:
    void Choose(LevelAdjusType type);

    Ref<Object> LevelAdJusInitButton;
    Ref<Object> LevelAdJusLowButton;
    Ref<Object> LevelAdJusMidButton;
    Ref<Object> LevelAdJusTopButton;
    bool IsShowLevelAdJus = false;
};

} // namespace Zephrun
