/*
 * Presses the buttons of the debug menu and compares the profile, and the texts on the buttons,
 * with what each press should change. The fixture opens the menu in its constructor, so its tests
 * begin there and only switch tabs. The login bonus test uses the base class instead, because the
 * bonus has to be offered before the game starts. Steps within a test build on each other: most
 * presses start from the profile that the previous one left.
 */
#include "platform/text/Format.h"
#include "presentation/tutorial/FTUEManager.h"
#include "profile/PlayerStateManager.h"
#include "profile/PlayerStateWriter.h"
#include "profile/characters/CharacterAbilityLevels.h"
#include "profile/characters/CharacterUnLocks.h"
#include "profile/ladder/ProgressLadderManager.h"
#include "tests/debug/DebugMenuTest.h"
#include "ui/stacks/MenuSystem.h"

namespace {

using namespace Zephrun;

class ProfileHandlers : public DebugMenuTest {
protected:
    ProfileHandlers() { StartInDebugMenu(); }
    static const PlayerState& Profile() { return *PlayerState::Instance(); }
};

TEST_F(ProfileHandlers, ChangeRingsXPAndMultiplier) {
    // The order has to match that of Change below, since the two arrays are added index by index.
    const auto balances = [] {
        const PlayerState& profile = Profile();
        return std::array{profile.Rings, profile.KorrinRings(), profile.XP,
                          static_cast<int32_t>(profile.GlobalMultiplier), profile.VipDurationHours};
    };
    const struct {
        const char* Button;
        std::array<int32_t, 5> Change; // rings, premium rings, XP, multiplier, hours of membership
    } cases[] = {
        {"addRings", {500}},
        {"addManyRings", {100000}},
        {"addKorrinRings", {0, 10}},
        {"addXP", {0, 0, 100}},
        {"addManyKorrinRings", {0, 1000}},
        {"addMuchMultiplier", {0, 0, 0, 10}},
        {"takeMultiplier", {0, 0, 0, -1}},
        {"addMembership", {0, 0, 0, 0, 168}},
    };
    Photograph("build/debug_profile.png");
    for (const auto& [button, change] : cases) {
        std::array<int32_t, 5> expected = balances();
        // Numbers left out of a case are zero, so a button also fails if it touches a balance
        // other than its own. For example, addXP may add 100 to the third number and nothing to
        // the rest.
        for (std::size_t i = 0; i < expected.size(); ++i) expected[i] += change[i];
        Press(button);
        EXPECT_EQ(balances(), expected) << button;
    }
    EXPECT_TRUE(Shows("|100|"));
    Photograph("build/debug_profile_changed.png");
    Press("resetXP");
    EXPECT_EQ(Profile().XP, 0);
    EXPECT_EQ(Profile().ProgressLadderAnimatedXPAmount, 0);
}

TEST_F(ProfileHandlers, QuietFramesAllocateNothing) {
    // The first upload also saves the profile.
    RunUntil([] { return !PlayerStateManager::Instance()->HasTransactionsPending(); });
    for (const char* tab : {"profile", "characters", "sprites"}) {
        OpenTab(tab);
        EXPECT_EQ(CountAllocations(1), 0) << tab;
    }
    // The loop ended on the sprites tab, and the button for the abilities page is on this one.
    OpenTab("characters");
    Press("abilities");
    WaitForPages();
    EXPECT_EQ(CountAllocations(1), 0);
}

TEST_F(ProfileHandlers, XPAndMultiplierStayInTheirRanges) {
    // The button takes 1000, as the check further down shows, but the amount stops at zero instead
    // of going negative.
    Press("takeXP");
    EXPECT_EQ(Profile().XP, 0);
    Press("addMuchXP");
    EXPECT_EQ(Profile().XP, ProgressLadderManager::GetMaxXP());
    RunFor(3); // the menu bar shows the gain
    Press("takeXP");
    EXPECT_EQ(Profile().XP, ProgressLadderManager::GetMaxXP() - 1000);
    // The animated amount follows the XP upwards, so taking XP has to lower it too, or it would
    // stand above the real amount.
    EXPECT_LE(Profile().ProgressLadderAnimatedXPAmount, Profile().XP);
    // Forty presses take one each, more than the multiplier has, so the last ones must leave it at
    // zero.
    for (int press = 0; press < 40; ++press) Tap("takeMultiplier");
    EXPECT_EQ(Profile().GlobalMultiplier, 0);
}

TEST_F(ProfileHandlers, FillTheInboxAndRestartTutorials) {
    const std::size_t items = Profile().LocalInboxItems.size();
    Press("addInboxRewards");
    EXPECT_EQ(Profile().LocalInboxItems.size(), items + 4);

    EXPECT_FALSE(FTUEManager::ShowJunctionTutorial());
    Press("junctionTutorial");
    EXPECT_TRUE(FTUEManager::ShowJunctionTutorial());
    // Restarting the junction tutorial must not bring back the whole gameplay tutorial.
    EXPECT_FALSE(FTUEManager::GameplayTutorialInProgress());
    Press("turboTutorial");
    EXPECT_TRUE(FTUEManager::IsPhaseActive(FTUEManager::Phase::FTUE_TurboCharger));
    Press("resetTutorials");
    EXPECT_TRUE(FTUEManager::IsFTUEActive() && FTUEManager::GameplayTutorialInProgress());
    Photograph("build/debug_tutorials.png");
    Press("skipTutorials");
    EXPECT_FALSE(FTUEManager::IsFTUEActive() || FTUEManager::GameplayTutorialInProgress());
}

TEST_F(DebugMenuTest, TheLoginBonusCanBeClaimedAgain) {
    OfferDailyBonus();
    Start();
    TapAndWait("start");
    TapAndWait("claimAndClose");
    OpenDebugMenu();
    // Two steps back lead through the settings to the landing page, where the bonus would be
    // offered.
    BackAndWait();
    BackAndWait();
    // Visiting the menu alone does not bring the bonus back, so its return below is due to the
    // button.
    EXPECT_FALSE(IsVisible("claimAndClose"));
    OpenDebugMenu();
    Press("repeatLoginBonus");
    BackAndWait();
    BackAndWait();
    EXPECT_TRUE(IsVisible("claimAndClose"));
}

TEST_F(ProfileHandlers, DeletingTheSaveStartsANewProfileOnceConfirmed) {
    Press("addManyRings");
    Press("resetSave");
    WaitForPages();
    Photograph("build/debug_reset_save.png");
    // Opening the question has deleted nothing yet.
    EXPECT_EQ(Profile().Rings, 100000);
    TapAndWait("confirm");
    EXPECT_EQ(MenuSystem::Instance()->CurrentPageID(), MenuPageIdentifier::splash);
    // The old profile had no rings before the button added 100000, while a new one starts with 1,
    // so this value can only come from a new profile. Finding it again after the restart shows
    // that it was saved.
    EXPECT_EQ(Profile().Rings, 1);
    Restart();
    EXPECT_EQ(Profile().Rings, 1);
}

TEST_F(ProfileHandlers, LockAndUnlockEachCharacter) {
    OpenTab("characters");
    Photograph("build/debug_characters.png");
    const struct {
        const char* Button;
        Courier Type;
        const char* Owned;
        const char* Locked;
    } cases[] = {
        {"velkoLock", Courier::Velko, "LOCK VELKO", "UNLOCK VELKO"},
        {"fenloLock", Courier::Fenlo, "LOCK FENLO", "UNLOCK FENLO - for FREE!!!"},
        {"brakkaLock", Courier::Brakka, "LOCK BRAKKA", "UNLOCK BRAKKA - for FREE!!!"},
        {"pellaLock", Courier::Pella, "LOCK PELLA", "UNLOCK PELLA"},
        {"wyndieLock", Courier::Wyndie, "LOCK WYNDIE", "UNLOCK WYNDIE"},
    };
    Press("unlockCharacters");
    // One bit for each of seven characters.
    EXPECT_EQ(Profile().CharacterUnlocks, 0b1111111);
    for (const auto& [button, type, owned, locked] : cases) {
        EXPECT_EQ(TextOn(button), owned);
        // The first press locks and the second unlocks again, so each case leaves all characters
        // owned for the next.
        Press(button);
        EXPECT_FALSE(CharacterUnLocks::GetIsUnlocked(type)) << button;
        EXPECT_EQ(TextOn(button), locked);
        Press(button);
        EXPECT_TRUE(CharacterUnLocks::GetIsUnlocked(type)) << button;
        EXPECT_EQ(TextOn(button), owned);
    }
}

TEST_F(ProfileHandlers, ALockedCharacterLeavesTheTeam) {
    SetTeam(Courier::Fenlo, Courier::Velko, Courier::Brakka);
    OpenTab("characters");
    Press("unlockCharacters");
    const auto team = [] { return std::vector<int32_t>(Profile().CharacterSlots); };
    // Pella is not in the team, so locking her moves nobody.
    Press("pellaLock");
    EXPECT_EQ(team(), (std::vector<int32_t>{2, 1, 3}));
    // The middle slot may not stay empty: when Velko leaves it, Fenlo moves in from the first
    // slot, which becomes 0.
    Press("velkoLock");
    EXPECT_EQ(team(), (std::vector<int32_t>{0, 2, 3}));
    // Fenlo is owned by now, so this button returns him. He leaves the middle, and Brakka moves in
    // from the last slot.
    Press("fenloPurchase");
    EXPECT_EQ(team(), (std::vector<int32_t>{0, 3, 0}));
    Press("brakkaLock");
    BackAndWait();
    BackAndWait();
    // With the last member gone, Velko (1) is back in the middle once the menu is left, although
    // he was locked above.
    EXPECT_EQ(team(), (std::vector<int32_t>{0, 1, 0}));
}

TEST_F(ProfileHandlers, BuyAndReturnCharacters) {
    SetPremiumRings(19);
    OpenTab("characters");
    const auto state = [] {
        return Format("{0}|{1}|{2}|{3}", Profile().KorrinRings(), TextOn("fenloPurchase"),
                      TextOn("brakkaPurchase"), TextOn("brakkaLock"));
    };
    // 19 is one short of Fenlo's price and enough for Brakka's, so both kinds of text show at
    // once.
    const std::string start = "19|FENLO UNAFFORDABLE 20 KRR|BUY BRAKKA 10 KRR|UNLOCK BRAKKA - for FREE!!!";
    EXPECT_EQ(state(), start);
    Press("fenloPurchase");
    EXPECT_EQ(state(), start);
    Press("brakkaPurchase");
    EXPECT_EQ(state(), "9|FENLO UNAFFORDABLE 20 KRR|RETURN BRAKKA 10 KRR|LOCK BRAKKA");
    // With 10 rings, the 10 returned for Brakka make exactly the 20 that Fenlo costs.
    SetPremiumRings(10);
    Press("brakkaPurchase"); // the returned price makes Fenlo affordable
    EXPECT_EQ(state(), "20|BUY FENLO 20 KRR|BUY BRAKKA 10 KRR|UNLOCK BRAKKA - for FREE!!!");
    Press("fenloPurchase");
    EXPECT_EQ(state(), "0|RETURN FENLO 20 KRR|BRAKKA UNAFFORDABLE 10 KRR|UNLOCK BRAKKA - for FREE!!!");
    // Brakka was returned, so what remains is the character owned from the start and Fenlo.
    EXPECT_EQ(Profile().CharacterUnlocks, 0b11);
    Photograph("build/debug_characters_bought.png");
}

TEST_F(ProfileHandlers, ResetTheTeamToVelko) {
    SetTeam(Courier::Fenlo, Courier::Brakka, Courier::Velko);
    OpenTab("characters");
    Press("resetTeam");
    EXPECT_EQ(std::vector<int32_t>(Profile().CharacterSlots), (std::vector<int32_t>{0, 1, 0}));
}

TEST_F(ProfileHandlers, UpgradeLevelsStayBetweenTheFirstAndTheLast) {
    OpenTab("characters");
    Press("abilities");
    WaitForPages();
    Photograph("build/debug_abilities.png");
    // Levels count from 0, so the last one is one less than their number.
    const int32_t last = CharacterAbilityLevels::Instance()->GetNumUpgradeLevels(Courier::Velko) - 1;
    Tap("decreaseAbility");
    EXPECT_EQ(Profile().GetCharacterState(Courier::Velko), 0);
    // Presses once more than it takes to get from 0 to the last level, so the final press has to
    // change nothing.
    for (int32_t level = 0; level <= last; ++level) Tap("increaseAbility");
    EXPECT_EQ(Profile().CharacterStates.at("Velko").UpgradableLevel, last);
    EXPECT_TRUE(Shows(Format("|{0}|", last)));
    Tap("decreaseAbility");
    EXPECT_EQ(Profile().GetCharacterState(Courier::Velko), last - 1);

    // The page also shows what changes elsewhere, such as a profile from the server.
    PlayerStateWriter writer("The test's level");
    writer.PlayerState.SetCharacterState(Courier::Velko, {.UpgradableLevel = 7});
    writer.Dispose();
    RunFor(0.1);
    EXPECT_TRUE(Shows("|7|"));
}

TEST_F(ProfileHandlers, OnlyTheStepForwardSelectsNoCharacter) {
    OpenTab("characters");
    Press("abilities");
    WaitForPages();
    // A step back from Velko, the first, wraps to Crocan, the last, and passes over None. Steps
    // forward from Crocan stop at None before Velko.
    Tap("decreaseChar");
    EXPECT_TRUE(Shows("|Crocan|"));
    Tap("increaseChar");
    EXPECT_TRUE(Shows("|None|"));
    Tap("increaseAbility"); // changes no character
    Photograph("build/debug_abilities_none.png");
    Tap("increaseChar");
    EXPECT_TRUE(Shows("|Velko|"));
    // The press made while None was selected must not have raised the neighbouring character
    // either.
    EXPECT_EQ(Profile().GetCharacterState(Courier::Velko), 0);
}

} // namespace
