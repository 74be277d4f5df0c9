/*
 * Replaces the player's profile by a preset in two halves, on either side of a restart. A preset
 * button opens the dialog with the chosen type, and confirming there deletes the profile and the
 * preferences, stores the type under one preference key and quits. At the next start the
 * controller's OnCreate finds the key, applies the preset to the fresh profile and sets the key
 * back to 0. The key is the one thing that passes between the halves, so the order of deleting,
 * storing and quitting matters.
 */
#include "debug/menu/ZNLevelAdjusDialogs.h"

#include "content/sprites/SpriteDatabase.h"
#include "core/log/PQOutput.h"
#include "core/values/EnumUtilities.h"
#include "platform/device/Preferences.h"
#include "profile/PlayerStateManager.h"
#include "profile/PlayerStateWriter.h"
#include "profile/SpriteInventory.h"
#include "profile/characters/CharacterUnLocks.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/DialogSystem.h"

#include <ranges>

DESCRIBE_ENUM(Zephrun::LevelAdjusType, None, Init, Low, Mid, Top)

namespace Zephrun {

DESCRIBE(ZNLevelAdjusDialogs, DialogPage, ClickOkay)
DESCRIBE(ZNMenuMainLevelAdjusController, Component, ShowLevelAdJus, SetClickInit, SetClickLow, SetClickMid,
         SetClickTop, LevelAdJusInitButton, LevelAdJusLowButton, LevelAdJusMidButton, LevelAdJusTopButton)

namespace {

// Holds a LevelAdjusType as a number; 0, which is None, means that no preset is waiting.
constexpr std::string_view chosenPreset = "ZNLevelAdjusTypeTag";

using Definitions = SpriteDatabase::Definitions;
using Courier = CharacterDefines::Type;

void InitInfo(int32_t xp, int32_t ringsToGive, int32_t korrinRingsToGive) {
    NonCriticalPlayerStateWriter edit;
    edit.PlayerState.SetXP(xp);
    // The top level limits the XP, and more must not count as paid.
    edit.PlayerState.SetProgressLadderAnimatedXPAmount(PlayerState::Instance()->XP);
    // The XP edit is closed before the rings are granted through a writer of their own.
    edit.Dispose();
    PlayerStateWriter writer("Debug Add Rings");
    Vendor::RewardContent(Vendor::RewardContext(Vendor::ProductNames::GoldRingProductName, ringsToGive),
                          writer, {}, "ViaDebug");
    Vendor::RewardContent(
        Vendor::RewardContext(Vendor::ProductNames::KorrinRingProductName, korrinRingsToGive), writer, {},
        "ViaDebug");
    writer.Dispose();
}

void SetUpgradeCharacterLevel(Courier character, int32_t level) {
    PlayerStateWriter writer("Increase Upgrade");
    writer.PlayerState.SetCharacterState(character, {.UpgradableLevel = level});
    writer.Dispose();
}

void UnLockCharacters(std::span<const Courier> characters) {
    // One transaction covers the whole list, while levels are written with one transaction per
    // character.
    PlayerStateWriter writer("Debug Unlock Characters");
    for (const Courier character : characters) CharacterUnLocks::UnLock(character, writer);
    writer.Dispose();
}

std::vector<Courier> AllCharacters() {
    std::vector<Courier> characters = EnumUtilities::GetValues<Courier>();
    // None and anything below it are no characters and must not reach UnLock.
    std::erase_if(characters, [](Courier character) { return character <= Courier::None; });
    return characters;
}

void UnLockAllCharacter(int32_t level) {
    // Unlocks everyone before the first level is written.
    UnLockCharacters(AllCharacters());
    for (const Courier character : AllCharacters()) SetUpgradeCharacterLevel(character, level);
}

void UnLockSprites(std::size_t count, const Definitions& sprites, int32_t level) {
    PlayerStateWriter writer("DebugUnlockSpritesHandler");
    // Takes the first sprites in database order. A count above the list's size is harmless: asking
    // for 6 of 4 adds 4.
    for (const SpriteDefinition& sprite : sprites | std::views::take(count))
        SpriteInventory::Add(SpriteInventory::CreateSpriteInstance(sprite, level), writer);
    writer.Dispose();
}

void Apply(LevelAdjusType type) {
    const Definitions durables = SpriteDatabase::GetAllEnabledDurableSprites();
    const Definitions consumables =
        SpriteDatabase::GetEnabledConsumeableSpritesInDatabase(SpriteDatabase::AnyRank);
    // Init and None match no branch, so Init leaves the profile as the deletion made it.
    if (type == LevelAdjusType::Low) {
        // The arguments are XP, gold rings and korrin rings: 240 XP, 2000 gold and 500 korrin.
        InitInfo(240, 2000, 500);
        UnLockCharacters(std::array{Courier::Pella});
        SetUpgradeCharacterLevel(Courier::Velko, 1);
        SetUpgradeCharacterLevel(Courier::Pella, 1);
        UnLockSprites(1, durables, 1);
        UnLockSprites(1, consumables, 0);
    } else if (type == LevelAdjusType::Mid) {
        InitInfo(1765, 5000, 1000);
        UnLockAllCharacter(4);
        UnLockSprites(3, durables, 1);
        UnLockSprites(6, consumables, 0);
    } else if (type == LevelAdjusType::Top) {
        PlayerStateWriter writer("Unloc kSlots");
        SpriteInventory::UnlockSlots(20, writer);
        writer.Dispose();
        InitInfo(733890, 1000000, 90000);
        UnLockAllCharacter(14);
        // Adds every durable sprite three times, once for each level, so 10 enabled sprites give
        // 30 instances.
        for (const int32_t level : {0, 9, 14}) UnLockSprites(durables.size(), durables, level);
    }
}

} // namespace

// --- ZNLevelAdjusDialogs ---

void ZNLevelAdjusDialogs::Show(const Value& parameters) {
    const int32_t* const type = parameters.As<int32_t>();
    // A page opened without a number gets None, and confirming it then resets the profile without
    // a preset.
    m_LevelAdjusType = type ? static_cast<LevelAdjusType>(*type) : LevelAdjusType::None;
    DialogPage::Show(parameters);
}

void ZNLevelAdjusDialogs::Close() {
    // Keeps the dialog open from the confirmation until the game quits.
    if (IsCanQuit) DialogPage::Close();
}

void ZNLevelAdjusDialogs::ClickOkay() {
    // Clears the flag and tests its old value in one step, so a second press cannot start another
    // deletion.
    if (!std::exchange(IsCanQuit, false)) return;
    PQOutput::Log("========ClockOkay===" + std::string(EnumName(m_LevelAdjusType)));
    StartRoutine(ClearAllData());
}

Routine ZNLevelAdjusDialogs::ClearAllData() {
    RoutineHandle deletion = PlayerStateManager::Instance()->DebugClearEntirePlayerState();
    // Waits for the profile's deletion to finish before the preferences go.
    co_await deletion;
    Preferences::DeleteAll();
    // Must follow DeleteAll, which would otherwise erase the choice before the next start could
    // read it.
    Preferences::SetInt(chosenPreset, static_cast<int32_t>(m_LevelAdjusType));
    co_await Seconds(1.5f);
    Engine::Get().Quit();
}

// --- ZNMenuMainLevelAdjusController ---

void ZNMenuMainLevelAdjusController::OnCreate() {
    Component::OnCreate();
    ApplyChosenPreset();
}

void ZNMenuMainLevelAdjusController::ApplyChosenPreset() {
    const int32_t type = Preferences::GetInt(chosenPreset);
    if (type == 0) return;
    Apply(static_cast<LevelAdjusType>(type));
    // Cleared once the preset is applied; otherwise each start would grant the rings and sprites
    // again.
    Preferences::SetInt(chosenPreset, 0);
}

void ZNMenuMainLevelAdjusController::RefreshButtons() {
    IsShowLevelAdJus = !IsShowLevelAdJus;
    for (const Ref<Object>& button :
         {LevelAdJusInitButton, LevelAdJusLowButton, LevelAdJusMidButton, LevelAdJusTopButton}) {
        if (button) button->SetActive(IsShowLevelAdJus);
    }
}

void ZNMenuMainLevelAdjusController::Choose(LevelAdjusType type) {
    // The preset buttons are visible when one is pressed, so this flip hides them behind the
    // dialog.
    RefreshButtons();
    DialogSystem::Instance()->ShowPage(DialogPageIdentifier::level_adjus,
                                       Value::Of(static_cast<int32_t>(type)));
}

} // namespace Zephrun
