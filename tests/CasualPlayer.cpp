/*
 * Plays whole rounds of the game: it spends in the menus, starts a run, steers it until the
 * results show, and goes back to the landing page. Most menu steps begin on the landing page and
 * return to it, so each can press its first button without asking where it is. Decisions read the
 * game's own state, while actions go through m_game as taps, drags and swipes, mostly by the name
 * of a visible button. The mistakes, pauses and random choices all draw from m_random, so an added
 * draw shifts those that follow.
 */
#include "tests/CasualPlayer.h"

#include "content/scoring/Dashing.h"
#include "content/sprites/DurableSpriteInstance.h"
#include "platform/Errors.h"
#include "platform/interface/Pressable.h"
#include "platform/objects/Scene.h"
#include "platform/objects/Time.h"
#include "platform/window/Screen.h"
#include "profile/PlayerState.h"
#include "profile/SpriteInventory.h"
#include "profile/characters/CharacterAbilityLevels.h"
#include "profile/characters/CharacterUnLocks.h"
#include "profile/missions/Mission.h"
#include "profile/missions/MissionManager.h"
#include "profile/prizes/SpriteDropManager.h"
#include "runner/character/TeamSwapCharacterInformation.h"
#include "screens/sprites/SpriteGridItem.h"
#include "shell/flow/GameFlow.h"
#include "store/catalogue/VendorProduct.h"
#include "store/events/EventsController.h"
#include "tests/TutorialPlayer.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/stacks/MenuSystem.h"

using namespace Zephrun;

namespace {

using Courier = CharacterDefines::Type;
using enum MenuPageIdentifier;

bool IsOn(MenuPageIdentifier page) { return MenuSystem::Instance()->CurrentPageID() == page; }

// Returns the missing runner with the lowest price, whether the player can afford it or not.
std::optional<Courier> CheapestMissingRunner() {
    std::optional<Courier> choice;
    for (int id = 0; id < 7; ++id) {
        const Courier runner = CharacterDefines::GetCharacterTypeFromID(id);
        const bool isOffered = !CharacterUnLocks::GetIsUnlocked(runner) &&
                               PlayerState::Instance()->GetXPLevel() >=
                                   CharacterDefines::GetCharacterInfo(runner)->m_unlocksAtLevel;
        // The comparison is strict, so of two runners with the same price the one with the lower
        // id stays chosen.
        if (isOffered && (!choice || CharacterUnLocks::GetCharacterCost(runner) <
                                         CharacterUnLocks::GetCharacterCost(*choice)))
            choice = runner;
    }
    return choice;
}

// The player spends premium rings on an upgrade only if it costs less than the next runner.
bool WantsUpgrade(std::string_view product, int32_t priceIndex) {
    const VendorProduct::ProductCost price = Vendor::GetProduct(product)->CalculateCost(priceIndex);
    const PlayerState& profile = *PlayerState::Instance();
    // A negative cost would pass the comparisons below, because it is less than any balance, so it
    // is turned down first.
    if (price.m_cost < 0) return false;
    if (price.m_type == VendorProduct::ProductCost::Type::GoldRings) return price.m_cost <= profile.Rings;
    const std::optional<Courier> runner = CheapestMissingRunner();
    // The next runner's price counts even while it is out of reach. With 50 premium rings and a
    // runner at 40, an upgrade for 30 is bought, but one for 40 is not.
    return price.m_cost <= profile.KorrinRings() &&
           (!runner || price.m_cost < CharacterUnLocks::GetCharacterCost(*runner));
}

// Returns the name of the companion page's cell that fulfils the condition, or an empty text. All cells have
// the same name, so it gets its own.
std::string FindCell(bool (*condition)(const SpriteGridItem&)) {
    // Takes the name back from the cell of an earlier search. Otherwise two cells could bear it,
    // and a press by name could hit the wrong one.
    for (SpriteGridItem* cell : Scenes::FindAll<SpriteGridItem>()) {
        if (cell->Owner().Name() == "chosen cell") cell->Owner().SetName("item");
    }
    // Goes through the grid in the order of its children, so the first match wins. Places without
    // a cell are skipped.
    for (const auto& place : Scenes::FindObject("grid")->Children()) {
        auto* cell = place->GetInSubtree<SpriteGridItem>();
        if (!cell || !condition(*cell)) continue;
        cell->Owner().SetName("chosen cell");
        return "chosen cell";
    }
    return {};
}

// The button that a player presses to get on with the dialog: the one that agrees, or else the one that
// closes it. The game's offers are declined.
std::string FindAnswer(const GuiPage& dialog) {
    constexpr std::string_view offers[] = {"currency_shortfall", "targetted_offer", "bundle_upsell",
                                           "vip_main"};
    const bool isOffer = std::ranges::find(offers, dialog.Identifier()) != std::end(offers);
    std::string closing, agreeing;
    // Of several buttons of the same sort, the last one in the tree is kept. Any name that starts
    // with neither "close" nor "cancel" counts as agreeing.
    for (Pressable* button : dialog.Owner().GetAllInSubtree<Pressable>()) {
        const std::string& name = button->Owner().Name();
        if (!button->CanBePressed() || !TouchDriver::IsVisible(name)) continue;
        const bool closes = name.starts_with("close") || name.starts_with("cancel");
        (closes ? closing : agreeing) = name;
    }
    // For an offer this can be empty although an agreeing button is there. The caller then goes on
    // waiting for the closing one and does not accept the offer.
    return (isOffer || agreeing.empty()) ? closing : agreeing;
}

} // namespace

CasualPlayer::CasualPlayer(GameDriver& game, unsigned seed)
    : m_game(game), m_autopilot(game), m_random(seed) {
    m_autopilot.SetSeeksPrizes(true);
}

void CasualPlayer::PlayRun() {
    SpendPossessions();
    m_game.StartRun();
    FinishRun();
    GoToLandingPage();
}

void CasualPlayer::PlayRunOf(const std::shared_ptr<Event>& event) {
    SpendPossessions();
    m_game.StartEventRun(event);
    FinishRun();
    GoToLandingPage();
}

bool CasualPlayer::PlayEventRun() {
    SpendPossessions();
    if (TouchDriver::IsVisible("eventsLock")) return false;
    Press("events");
    m_game.RunFor(1); // the page ignores taps on what the player cannot have seen yet
    std::vector<glm::vec2> events;
    for (const TouchDriver::VisibleButton& button : TouchDriver::VisibleButtons()) {
        // All banners have the same name, so they are told apart by their places and tapped by
        // position.
        if (button.Name == "eventBanner") events.push_back(button.Center);
    }
    if (!events.empty()) {
        // With three banners, successive calls tap 0, 1, 2 and 0 again. The counter moves on even
        // if the run then cannot be played, so the next call tries another banner.
        m_game.TapAt(events[m_nextEvent++ % events.size()]);
        m_game.WaitForPages();
        m_game.RunFor(1);
    }
    const bool canPlay = TouchDriver::IsVisible("run") && PlayerState::Instance()->Tickets >= 2;
    if (canPlay) {
        m_game.Tap("run");
        // FinishRun() leaves its loop as soon as no run is in progress, so it must not be called
        // before this one has begun.
        m_game.RunUntil([] { return GameFlow::RunInProgress(); });
        FinishRun();
    }
    GoToLandingPage();
    return canPlay;
}

// --- The run ---

void CasualPlayer::FinishRun() {
    const double start = Time::Real();
    // The road forgives a lot, so only many mistakes make runs as short as a beginner's. Practice makes them
    // rarer.
    const double secondsBetweenMistakes = m_skill * 0.6 * (1.5 - 0.5 * std::exp(-m_runs / 20.0));
    // The mean gap at skill 1 is 0.6 seconds in the first run, as 1.5 - 0.5 is 1. After 20 runs it
    // is about 0.79, and it approaches 0.9. The first mistake comes after five seconds at any
    // skill.
    double nextMistake = start + 5;
    TutorialPlayer pupil(m_game);
    while (GameFlow::RunInProgress()) {
        if (Time::Real() - start > 900) throw platform::Error("The run does not end");
        // While the tutorial asks for something, only the pupil acts. Mistakes and swipes for
        // goals would get in the way of what it waits for.
        if (TutorialPlayer::IsAsked()) {
            pupil.Step();
            continue;
        }
        if (Time::Real() >= nextMistake) {
            MakeMistake();
            // Reads the clock anew, since the mistake itself took time. The distribution takes a
            // rate, hence the reciprocal of the mean gap.
            nextMistake = Time::Real() + std::exponential_distribution(1 / secondsBetweenMistakes)(m_random);
        }
        DashWhenCharged();
        WorkOnGoals();
        m_autopilot.Step();
    }
    // Measured before the wait for the results page, so that the time contains only the run.
    m_runTime = Time::Real() - start;
    ++m_runs;
    m_game.RunUntil([] { return IsOn(results); });
}

void CasualPlayer::MakeMistake() {
    // Three mistakes in ten begin with a random swipe. In either case the autopilot gets no Step()
    // during the frames below, so nobody steers.
    if (Draw(0, 1) < 0.3) m_game.Swipe(static_cast<TouchDriver::Direction>(m_random() % 4));
    m_game.RunFor(Draw(0.4, 2));
}

// It notices the full meter after about three seconds.
void CasualPlayer::DashWhenCharged() {
    // The draw comes last, so it uses up random numbers only while a dash is possible. It lets
    // about one call in 50 through.
    if (!Dashing::IsCharged() || !Dashing::Instance()->CanDash() || Draw(0, 1) > 0.02) return;
    for (int tap = 0; tap < 2; ++tap) m_game.TapAt(Screen::Size() / 2);
}

void CasualPlayer::WorkOnGoals() {
    // Only a swipe that was made sets this time. After a refused one, the next call tries again at
    // once.
    if (Time::Real() < m_nextGoalMove) return;
    using enum MissionCriteria::CriteriaType;
    using enum TouchDriver::Direction;
    std::vector<MissionCriteria::CriteriaType> goals;
    for (const bool isChainA : {true, false}) {
        const Mission* mission = MissionManager::Instance()->GetCurrentMission(isChainA);
        if (mission && !mission->IsComplete()) goals.push_back(mission->PrimaryCriteria());
    }
    if (EventsController::HasEnrolledEvent()) {
        const auto& criteria = EventsController::LastActiveEvent()->Def().Criteria();
        if (criteria) goals.push_back(criteria->Type());
    }
    // The pause is checked only on entry, so two goals can both swipe in one call. A goal that no
    // swipe serves is passed over.
    for (const MissionCriteria::CriteriaType goal : goals) {
        const bool isDone =
            (goal == CriteriaJump && m_autopilot.TrySwipe(Up)) ||
            ((goal == CriteriaRoll || goal == CriteriaRollDistance) && m_autopilot.TrySwipe(Down)) ||
            (goal == CriteriaChangeLanes && m_autopilot.TrySwipe(m_random() % 2 ? Left : Right));
        if (isDone) m_nextGoalMove = Time::Real() + Draw(1, 3);
    }
}

// --- The menus ---

void CasualPlayer::SpendPossessions() {
    GoToLandingPage();
    // The order matters. Prizes come first, so that they can be spent below. Selling comes before
    // equipping, the runner before the upgrades that compete for premium rings, and equipping
    // before UpgradeCompanion(), which works on the companion in slot 1.
    ClaimInbox();
    OpenSpriteDrop();
    SellCompanions();
    EquipCompanions();
    BuyRunner();
    UpgradeRunners();
    UpgradeCompanion();
    PrepareForMissions();
}

void CasualPlayer::GoToLandingPage() {
    // Both conditions are needed, because a dialog can lie over the landing page.
    for (int presses = 0; !IsOn(landing) || !DialogSystem::Instance()->Empty(); ++presses) {
        if (presses == 100)
            throw platform::Error("No way to the landing page from " + GameDriver::ScreenText());
        Continue();
    }
}

void CasualPlayer::Continue() {
    m_game.WaitForPages();
    // Dialogs go first, as they lie over the page and its buttons.
    if (!DialogSystem::Instance()->Empty()) return AnswerDialogs();
    if (IsOn(landing)) return;
    // The first visible name wins, so "back" is pressed only if no button leads forward.
    for (const char* button : {"continue", "ok", "start", "back"}) {
        if (TouchDriver::IsVisible(button)) return Press(button, IsOn(results) ? 3 : 1);
    }
    m_game.RunFor(0.5); // the page's animation may hold its button back
}

void CasualPlayer::AnswerDialogs() {
    // Waits before each check, because an answer can open a further dialog.
    for (m_game.WaitForPages(); !DialogSystem::Instance()->Empty(); m_game.WaitForPages()) {
        const GuiPage* dialog = DialogSystem::Instance()->CurrentPage();
        std::string answer;
        // The answer is empty until a suitable button is visible and can be pressed. Each poll
        // stores its result, so the name of the successful one is left.
        m_game.RunUntil([&] { return !(answer = FindAnswer(*dialog)).empty(); });
        Press(answer, 1.5);
    }
}

void CasualPlayer::Press(std::string_view button, double secondsOfThought) {
    // With the default of 0.7 the pause lasts between 0.49 and 1.05 seconds.
    m_game.RunFor(secondsOfThought * Draw(0.7, 1.5));
    m_game.TapAndWait(button);
}

void CasualPlayer::ClaimInbox() {
    if (InboxManager::NumItems() == 0) return;
    Press("inbox");
    for (int claims = 0; IsOn(inbox) && TouchDriver::IsVisible("claim"); ++claims) {
        if (claims == 50) throw platform::Error("The inbox does not get empty");
        Press("claim");
        m_game.RunFor(2); // to see the prizes
        AnswerDialogs();
    }
    GoToLandingPage();
}

void CasualPlayer::OpenSpriteDrop() {
    if (!SpriteDropManager::Instance()->IsSpriteDropReady()) return;
    Press("sprites");
    Press("getSprites");
    Press("open");
    // Without this wait AnswerDialogs() could find no dialog yet and return at once.
    m_game.RunUntil([] { return !DialogSystem::Instance()->Empty(); });
    AnswerDialogs();
    GoToLandingPage();
}

void CasualPlayer::PrepareForMissions() {
    const auto isAsked = [](MissionCriteria::CriteriaType goal) {
        return std::ranges::any_of(std::array{true, false}, [goal](bool isChainA) {
            const Mission* mission = MissionManager::Instance()->GetCurrentMission(isChainA);
            return mission && mission->PrimaryCriteria() == goal;
        });
    };
    using enum MissionCriteria::CriteriaType;
    using enum GameDriver::ReviveChoice;
    const bool paysForRevives = isAsked(CriteriaUseRevive);
    // The driver is told only when the wish changes. As the field starts as false, its own setting
    // stays untouched until a mission first asks for a revive.
    if (std::exchange(m_paysForRevives, paysForRevives) != paysForRevives)
        m_game.SetReviveChoice(paysForRevives ? Pay : GiveUp);
    if (!isAsked(CriteriaUseConsumableSprite) || SpriteInventory::GetNumSprites() == 0) return;
    Press("companion1");
    const std::string cell = FindCell([](const SpriteGridItem& item) {
        return item.ItemType() == SpriteGridItem::Type::Consumable && !item.IsInRoster() && !item.Locked();
    });
    if (!cell.empty()) {
        Press(cell);
        Press("equip");
    }
    GoToLandingPage();
}

void CasualPlayer::SellCompanions() {
    const auto hasTooMany = [] {
        return SpriteInventory::GetNumSprites() > SpriteInventory::NumUnlockedSlots();
    };
    if (!hasTooMany()) return;
    Press("companion1");
    while (hasTooMany()) {
        // The player keeps companions that are used once, and those that have evolved.
        std::string cell = FindCell([](const SpriteGridItem& item) {
            return item.HasLevel() && item.ItemLevel() < 6 && !item.IsInRoster() && !item.Locked();
        });
        if (cell.empty())
            cell = FindCell([](const SpriteGridItem& item) { return !item.IsInRoster() && !item.Locked(); });
        // Everything left is in the roster or locked, so without this the loop would never end.
        if (cell.empty()) break;
        Press(cell);
        Press("sell");
        AnswerDialogs();
    }
    GoToLandingPage();
}

void CasualPlayer::EquipCompanions() {
    const PlayerState& profile = *PlayerState::Instance();
    for (int slot = 0; slot < 3; ++slot) {
        // Slot 1 is taken as open without asking, while the other two must be unlocked.
        const bool isFree = (slot == 1 || profile.GetSpriteSlotUnlocked(slot)) &&
                            profile.GetSpriteInventoryIndexInSlot(slot) == SpriteInventory::NoIndex;
        if (!isFree || SpriteInventory::GetNumSprites() == 0) continue;
        Press("companion" + std::to_string(slot));
        Press(FindCell([](const SpriteGridItem& cell) { return !cell.IsInRoster(); }));
        if (TouchDriver::IsVisible("equip")) Press("equip");
        GoToLandingPage();
    }
}

void CasualPlayer::UpgradeCompanion() {
    const auto next = [] {
        // The level serves as the index of the next price. An empty slot, or a companion of
        // another kind, fails the cast and gives -1.
        const auto* companion =
            dynamic_cast<const DurableSpriteInstance*>(SpriteInventory::GetSpriteInSlot(1));
        return companion ? companion->GetAbstractLevel() : -1;
    };
    if (next() < 0 || !WantsUpgrade("SpriteUpgrade", next())) return;
    Press("companion1");
    Press(FindCell([](const SpriteGridItem& cell) { return cell.IsInRoster(); }));
    // The chosen cell may be that of another companion, whose upgrade the player cannot afford.
    for (int32_t rings = -1;
         rings != PlayerState::Instance()->Rings && next() >= 0 && WantsUpgrade("SpriteUpgrade", next());) {
        // A turn that leaves the gold rings as they were is the last one. The start value of -1
        // lets the first turn in.
        rings = PlayerState::Instance()->Rings;
        if (TouchDriver::IsVisible("evolve")) {
            Press("evolve");
            Press("payEvolve");
        } else if (TouchDriver::IsVisible("upgrade")) {
            Press("upgrade");
        }
        AnswerDialogs();
    }
    GoToLandingPage();
}

void CasualPlayer::BuyRunner() {
    const std::optional<Courier> choice = CheapestMissingRunner();
    if (!choice || !CharacterUnLocks::CanAffordCharacter(*choice)) return;
    const bool isLeftFree = PlayerState::Instance()->GetCharacterSlot(0) == Courier::None;
    Press(isLeftFree ? "left" : "right");
    std::string tile = std::string(platform::EnumName(*choice)) + "Tile";
    // Button names start with a small letter, so an enumerator Abc would give "abcTile".
    tile[0] = static_cast<char>(std::tolower(tile[0]));
    for (int drags = 0; !TouchDriver::IsVisible(tile) && drags < 10; ++drags) m_game.Drag("shelf", {-150, 0});
    m_game.RunFor(1);
    Press(tile);
    Press("buy");
    AnswerDialogs();
    GoToLandingPage();
}

void CasualPlayer::UpgradeRunners() {
    const auto wantsToUpgrade = [](Courier runner) {
        const CharacterAbilityLevels& levels = *CharacterAbilityLevels::Instance();
        if (runner == Courier::None || !levels.CanUpgrade(runner)) return false;
        std::string product;
        int32_t index = 0;
        levels.CalcNextAbilityProductID(runner, product, index);
        return WantsUpgrade(product, index);
    };
    for (int slot = 0; slot < 3; ++slot) {
        const Courier runner = PlayerState::Instance()->GetCharacterSlot(slot);
        if (!wantsToUpgrade(runner)) continue;
        Press(std::array{"left", "centre", "right"}[slot]);
        // Asks again after each purchase, because both the next price and the rings left have
        // changed.
        while (wantsToUpgrade(runner)) {
            Press("upgrade");
            if (DialogSystem::Instance()->IsPageOpen(DialogPageIdentifier::character_select_info))
                Press("upgrade"); // an evolution
            AnswerDialogs();
        }
        GoToLandingPage();
    }
}
