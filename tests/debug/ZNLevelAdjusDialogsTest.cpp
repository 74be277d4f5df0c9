/*
 * Tests the presets that replace a player's profile. A preset is chosen in a dialog, which ends
 * the game, and takes effect when ApplyChosenPreset is called after the next start. In between,
 * the choice is kept as a number in the preferences, which the second test sets directly. Progress
 * sums up the profile in one line, so that a single comparison shows whether anything changed.
 */
#include "debug/menu/ZNLevelAdjusDialogs.h"

#include "platform/device/Preferences.h"
#include "platform/text/Format.h"
#include "profile/PlayerState.h"
#include "tests/debug/DebugMenuTest.h"
#include "ui/stacks/DialogSystem.h"

namespace {

using namespace Zephrun;

class ProfilePreset : public DebugMenuTest {
protected:
    ProfilePreset() { Start(); }
    static std::string Progress() {
        const PlayerState& profile = *PlayerState::Instance();
        return Format("{0} XP, {1} and {2} rings, {3} sprites", profile.XP, profile.Rings,
                      profile.KorrinRings(), profile.SpriteInventoryState.size());
    }
};

TEST_F(ProfilePreset, ReplacesTheProfileAtTheNextStart) {
    // Gives the old profile an amount of its own. The 500 expected below, not 530, show that the
    // preset replaces it and does not add to it.
    SetPremiumRings(30);
    DialogSystem::Instance()->ShowPage(DialogPageIdentifier::level_adjus,
                                       Value::Of(static_cast<int32_t>(LevelAdjusType::Low)));
    WaitForPages();
    Tap("confirm");
    Back(); // the dialog no longer closes
    RunUntil([this] { return GameEngine().IsQuitting(); }, 5);
    Restart();
    ZNMenuMainLevelAdjusController::ApplyChosenPreset();
    // A new profile starts with one ring.
    EXPECT_EQ(Progress(), "240 XP, 2001 and 500 rings, 2 sprites");
    ZNMenuMainLevelAdjusController::ApplyChosenPreset(); // applies only once
    EXPECT_EQ(Progress(), "240 XP, 2001 and 500 rings, 2 sprites");
}

TEST_F(ProfilePreset, HasThreeLevelsAndIgnoresUnknownOnes) {
    const std::string before = Progress();
    // Neither number belongs to a preset. The profile stays as it is, and the tag still goes back
    // to 0, so the bad value is not read again.
    for (const int32_t unknown : {5, 1}) {
        Preferences::SetInt("ZNLevelAdjusTypeTag", unknown);
        ZNMenuMainLevelAdjusController::ApplyChosenPreset();
        EXPECT_EQ(Progress(), before);
        EXPECT_EQ(Preferences::GetInt("ZNLevelAdjusTypeTag"), 0);
    }
    Preferences::SetInt("ZNLevelAdjusTypeTag", static_cast<int32_t>(LevelAdjusType::Top));
    ZNMenuMainLevelAdjusController::ApplyChosenPreset();
    const PlayerState& profile = *PlayerState::Instance();
    EXPECT_EQ(profile.Rings, 1000000);
    // The amount already animated must match the new XP, or the two would differ by the whole
    // gain.
    EXPECT_EQ(profile.ProgressLadderAnimatedXPAmount, profile.XP);
    EXPECT_EQ(profile.CharacterStates.find("Crocan")->second.UpgradableLevel, 14);
    EXPECT_GT(profile.SpriteInventoryState.size(), 20u);
}

} // namespace
