/*
 * Flips the debug switches for a run and words their labels. Apart from the frame rate, the state
 * lives in the objects that act on it, which are the character defaults, the track builder and the
 * input system. Labels are therefore read back from there and also show changes made elsewhere.
 * Where such an object can be absent, the change is dropped and the label reads as off. The
 * tutorial label only reads the state of the tutorial manager.
 */
#include "debug/menu/run/RunToggles.h"

#include "platform/input/Input.h"
#include "platform/objects/Engine.h"
#include "platform/text/Format.h"
#include "presentation/tutorial/FTUEManager.h"
#include "runner/character/CharacterDefaultParameters.h"
#include "shell/time/FrameTime.h"
#include "track/builder/TracksManager.h"

namespace Zephrun {

DESCRIBE(ToggleInvincibilityHandler, DebugToggle)
DESCRIBE(ToggleResetDifficultyHelper, DebugToggle)
DESCRIBE(ToggleFPSDebug, DebugToggle)
DESCRIBE(ToggleGyroDebug, DebugToggle)
DESCRIBE(ToggleTutorialButtonHandler, DebugToggle)
DESCRIBE(ToggleHUDInvisibleHandler, DebugToggle)
DESCRIBE(ToggleTestGrapplex, Component, Toggle)
DESCRIBE(DebugSmashMode, Component, TriggerSmashMode)

namespace {

std::string OnOrOff(std::string_view name, bool isOn) {
    return Format("{0}: {1}", name, isOn ? "ON" : "OFF");
}

// The page and its switches are created anew each time it opens, so the choice is kept here.
ToggleFPSDebug::FPSDebugType& ChosenFrameRate() {
    // A struct of its own gives the choice a distinct type, by which the engine's state is looked
    // up.
    struct Choice {
        ToggleFPSDebug::FPSDebugType m_fpsDebugType = ToggleFPSDebug::FPSDebugType::Default;
    };
    return Engine::State<Choice>().m_fpsDebugType;
}

// Expects one of the three locks. Default would also come out as 20, so both callers test for it
// first.
int32_t FramesPerSecond(ToggleFPSDebug::FPSDebugType type) {
    using enum ToggleFPSDebug::FPSDebugType;
    return type == Lock_To_60 ? 60 : type == Lock_To_30 ? 30 : 20;
}

} // namespace

void ToggleInvincibilityHandler::ChangeState() {
    if (auto* defaults = CharacterDefaultParameters::Instance())
        defaults->m_characterParameters.m_debugInvincible ^= true;
}

std::string ToggleInvincibilityHandler::TextForState() const {
    const auto* const defaults = CharacterDefaultParameters::Instance();
    // Without the defaults the null check ends the expression early and the label says OFF.
    return OnOrOff("Invincibility", defaults && defaults->m_characterParameters.m_debugInvincible);
}

void ToggleResetDifficultyHelper::ChangeState() {
    if (auto* builder = TracksManager::Instance()) builder->m_debugAutoRunResetDiffAndAutoSelectChar ^= true;
}

std::string ToggleResetDifficultyHelper::TextForState() const {
    const auto* const builder = TracksManager::Instance();
    return OnOrOff("Auto Play Resetting Difficulty",
                   builder && builder->m_debugAutoRunResetDiffAndAutoSelectChar);
}

void ToggleFPSDebug::ChangeState() {
    FPSDebugType& type = ChosenFrameRate();
    // Steps to the next value and wraps at Noof, which must stay last. From Default (0) the clicks
    // give 60, 30 and 20, and then (3 + 1) % 4 = 0 is Default again.
    type = static_cast<FPSDebugType>((static_cast<int32_t>(type) + 1) %
                                     static_cast<int32_t>(FPSDebugType::Noof));
    FrameTime* const frameTime = FrameTime::Instance();
    if (!frameTime) return;
    if (type == FPSDebugType::Default)
        frameTime->ResetTargetFrameRates();
    else
        frameTime->DebugOverrideTargetFrameRates(FramesPerSecond(type));
}

std::string ToggleFPSDebug::TextForState() const {
    const FPSDebugType type = ChosenFrameRate();
    return type == FPSDebugType::Default ? "FPS: Default" : Format("FPS: {0}fps", FramesPerSecond(type));
}

void ToggleGyroDebug::ChangeState() {
    // The new state is the opposite of what the input system reports, so no copy kept here can go
    // stale.
    if (Input::HasGyroscope()) Input::SetGyroscopeEnabled(!Input::IsGyroscopeEnabled());
}

std::string ToggleGyroDebug::TextForState() const {
    return Format("Gyro: {0}", Input::IsGyroscopeEnabled() ? "Enabled" : "Disabled");
}

std::string ToggleTutorialButtonHandler::TextForState() const {
    // The manager's existence is tested first, so without one the label reads "Reset Tutorials".
    return FTUEManager::NotNull() && FTUEManager::GameplayTutorialInProgress() ? "Complete Tutorials"
                                                                               : "Reset Tutorials";
}

} // namespace Zephrun
