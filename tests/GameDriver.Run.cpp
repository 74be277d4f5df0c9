/*
 * Takes the game from its menus into a run, and sets up the team, sprites, rings, road, speed and
 * junctions for it. The way there uses taps and the back key, which run frames, while the setters
 * change the game's objects or data directly and run none. Profile edits go through a
 * PlayerStateWriter that is disposed before more frames run. RunFrame() ends with
 * AnswerReviveDialog(), so a death is also answered during a wait.
 */
#include "tests/GameDriver.h"

#include "presentation/boss/BossLoader.h"
#include "profile/PlayerStateWriter.h"
#include "profile/SpriteInventory.h"
#include "runner/character/Team.h"
#include "shell/flow/GameFlow.h"
#include "store/catalogue/VendorProduct.h"
#include "store/events/EventsController.h"
#include "track/builder/TracksManager.h"
#include "track/supply/TrackResourcesManager.h"
#include "ui/dialogs/ReviveDialog.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/stacks/MenuSystem.h"

using namespace Zephrun;

void GameDriver::BeginRun() {
    // Each pass lets the pages settle and makes one move, chosen by what is then on top, so the
    // loop can begin at different pages.
    for (int page = 0; page < 6 && !GameFlow::Instance()->RunIniting(); ++page) {
        WaitForPages();
        if (!DialogSystem::Instance()->Empty()) // the landing page may open one by itself
            Back();
        else if (MenuSystem::Instance()->CurrentPageID() == MenuPageIdentifier::mission_prize)
            Back(); // without waiting for the prizes
        else
            Tap(IsVisible("continue") ? "continue" : "start");
    }
}

void GameDriver::StartRun() {
    BeginRun();
    WaitForEndOfIntro();
}

void GameDriver::StartEventRun(const std::shared_ptr<Event>& event) {
    WaitForPages();
    if (MenuSystem::Instance()->CurrentPageID() == MenuPageIdentifier::splash) TapAndWait("start");
    if (!DialogSystem::Instance()->Empty()) BackAndWait();
    PlayerStateWriter writer("StartEvent");
    EventsController::StartEventRun(event);
    GameFlow::Instance()->GameStartSelected(RunType::Event, event);
    writer.Dispose();
    RunUntil(GameFlow::RunInProgress);
    // The wait for PerformingIntro would time out here, so input being enabled is the sign that
    // the run can be steered.
    if (BossLoader::IsBossLoaded()) // there is no intro
        RunUntil([] { return Team::RunningCharacter()->EnableInput(); });
    else
        WaitForEndOfIntro();
}

void GameDriver::WaitForEndOfIntro() {
    RunUntil(GameFlow::RunInProgress);
    const MainTrackMovementController& movement = Team::RunningCharacter()->MainTrackMovementController();
    using enum MainTrackMovementController::State;
    // Both waits are needed: the run may be in progress before the intro starts, and the second
    // condition alone would then hold at once.
    RunUntil([&] { return movement.CurrentState() == PerformingIntro; });
    RunUntil([&] { return movement.CurrentState() != PerformingIntro; });
}

void GameDriver::SetRoad(std::string_view segments) {
    ReplaceData("Track/Main.xml", R"(<object><section name="Test" m_difficultyMax="10">)" +
                                      std::string(segments) + "</section></object>");
}

void GameDriver::SetRunSpeed(float speed) {
    // Equal limits make the progress irrelevant: a speed of 12 goes from 12 to 12.
    TrackResourcesManager::Instance()->GetSpeedDescriptor()->m_speeds = {
        {.m_ProgressCurve = Curve::Line(0, 0, 1, 1),
         .m_minSpeed = speed,
         .m_MaxSpeed = speed,
         .m_Duration = 1}};
}

void GameDriver::SetTeam(Courier left, Courier middle, Courier right) {
    const std::array team{left, middle, right};
    PlayerStateWriter writer("Setting the test's team");
    writer.PlayerState.SetCharacterSlots(team);
    writer.Dispose();
}

std::shared_ptr<SpriteInstance> GameDriver::EquipSprite(std::string_view name, SpriteType type, int level) {
    const auto sprite = SpriteInventory::CreateSpriteInstance(SpriteDefinition::Create(type, name), level);
    if (!sprite) throw std::runtime_error("The catalogue has no sprite \"" + std::string(name) + "\"");
    // This is a copy, so an exception below leaves the profile unchanged.
    SlotArray slots = PlayerState::Instance()->SpriteSlots;
    const auto freeSlot = std::ranges::find(slots, SpriteInventory::NoIndex);
    if (freeSlot == slots.end()) throw std::runtime_error("All sprite slots are in use");
    *freeSlot = SpriteInventory::GetNumSprites();

    PlayerStateWriter writer("Equipping the test's sprite");
    // The slots name the index that the sprite gets here, so the count had to be read before: with
    // three sprites at 0, 1 and 2 it was 3.
    SpriteInventory::Add(sprite, writer);
    SpriteInventory::Instance()->SetSpriteSlots(slots, writer);
    writer.Dispose();
    return sprite;
}

void GameDriver::SetJunctionInterval(float seconds) {
    TracksManager& builder = *TracksManager::Instance();
    builder.m_minTimeBeforeJuntcions = builder.m_maxTimeBeforeJuntcions = seconds;
}

void GameDriver::SetFullTeam() {
    SetTeam(Courier::Umbrik, Courier::Velko, Courier::Crocan);
    for (const char* companion : {"penny", "loop", "cling"}) EquipSprite(companion, SpriteType::Durable, 14);
}

void GameDriver::SetPremiumRings(int count) {
    PlayerStateWriter writer("Setting the test's premium rings");
    // Emptying the balance first makes the count a total: 5 rings held and 20 asked for give 20,
    // not 25.
    writer.PlayerState.SpendKorrinRings(PlayerState::Instance()->KorrinRings());
    writer.PlayerState.AddFreeKorrinRings(count);
    writer.Dispose();
}

void GameDriver::AnswerReviveDialog() {
    const DialogSystem& dialogs = *DialogSystem::Instance();
    if (m_reviveChoice == ReviveChoice::Leave || dialogs.CurrentPageID() != DialogPageIdentifier::revive ||
        !dialogs.IsOpen() || !IsVisible("cancelRevive"))
        return;
    // The identifier checked above makes this cast valid.
    const int32_t index = static_cast<const ReviveDialog*>(dialogs.CurrentPage())->ReviveCostIndex();
    const int32_t price = Vendor::GetProduct(Vendor::ProductNames::ReviveProductName)->GetRawCostValue(index);
    const bool pays = m_reviveChoice == ReviveChoice::Pay && IsVisible("Button_ringrevive") &&
                      PlayerState::Instance()->KorrinRings() >= price;
    // Each of those frames calls this method again, and `Leave` makes it return at once instead of
    // tapping a second time. The choice is put back for the next death.
    const ReviveChoice choice = std::exchange(m_reviveChoice, ReviveChoice::Leave); // a tap runs frames
    Tap(pays ? "Button_ringrevive" : "cancelRevive");
    m_reviveChoice = choice;
}
