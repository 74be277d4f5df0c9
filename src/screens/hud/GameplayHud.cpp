#include "screens/hud/GameplayHud.h"

#include "content/scoring/Dashing.h"
#include "content/scoring/Scoring.h"
#include "core/events/PQEventDispatch.h"
#include "debug/menu/status/DebugStatusBar.h"
#include "platform/device/Preferences.h"
#include "platform/drawing/pictures/Picture.h"
#include "platform/objects/Scene.h"
#include "presentation/tutorial/FTUEManager.h"
#include "profile/PlayerState.h"
#include "profile/PlayerStats.h"
#include "profile/SpriteInventory.h"
#include "profile/missions/Mission.h"
#include "runner/character/Character.h"
#include "runner/character/Team.h"
#include "screens/hud/DistanceRunLabel.h"
#include "shell/EventNames.h"
#include "store/events/Event.h"
#include "store/events/EventsController.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/OverlaySystem.h"

namespace Zephrun {

DESCRIBE(GameplayHud, OverlayPage, ShowPreRunTip, ShowDashPrompt, CurrentScore, CurrentRings,
         CurrentKorrinRings, BaseGlobalMultiplier, UpdatedGlobalMultiplier, ScoreDoublerModeRemaining,
         IsMultiplierSpriteUsed, SpriteMultiplierImage, SpriteMultiplierColor, SpriteMultiplierValue,
         SpriteMultiplierValueAsPercentageString, ProgressEventIsActive, CurrentEvent, CurrentEventScore,
         CurrentEventProgress, ShowsEventScore, ShowsEventCaption, EventUsingSprite, EventScoreOverThousand,
         DashFill, MissionText, EventHeaderText, EventText, Section, Speed, RunningTime, DifficultyTime,
         DifficultyTimeAtGenerationPoint, Difficulty, DifficultyAtGenerationPoint, PlayerState,
         Event_StartRunning, Event_EndRunning, Event_OnDashFilled, Event_OnDashActivated, Event_OnDashEnded,
         Event_ShowMissionCompleted, Event_ShowEventCompleted, Event_DoubleScoreModeStarted,
         Event_DoubleScoreModeEnded, m_onDashFilled, m_onDashRestoreFilledState, m_onDashActivated,
         m_onDashEnded, m_onMissionCompleted, m_onEventCompleted, m_onHighscoreReached,
         m_onHideHighScoreBadge, m_onDoubleScoreModeStart, m_onDoubleScoreModeEnd, m_distanceLabel,
         IsDashCharged, IsDashing, IsDashLit)

namespace {

constexpr float PreRunTipSeconds = 4;
constexpr int32_t MaxDistanceInMeters = 9999; // longer distances are shown in whole kilometres
constexpr int32_t DashesWithPrompt = 3;       // the player then knows how to dash
constexpr std::string_view DashesWithPromptKey = "DashesWithPrompt";

constexpr std::array<const BusEventInfo*, 7> EventsWhileShown{
    &EventNames::OnDashFilled,         &EventNames::OnDashActivated,    &EventNames::OnDashEnded,
    &EventNames::ShowMissionCompleted, &EventNames::ShowEventCompleted, &EventNames::DoubleScoreModeStarted,
    &EventNames::DoubleScoreModeEnded};

constexpr std::array OverlaysClosedAtRunEnd{OverlayPageIdentifier::ingame_dashchargedprompt,
                                            OverlayPageIdentifier::ingame_freerevive,
                                            OverlayPageIdentifier::brakka_slam,
                                            OverlayPageIdentifier::umbrik_ftue_01,
                                            OverlayPageIdentifier::umbrik_ftue_02,
                                            OverlayPageIdentifier::umbrik_ftue_03,
                                            OverlayPageIdentifier::vorbek_ftue_01,
                                            OverlayPageIdentifier::vorbek_ftue_02,
                                            OverlayPageIdentifier::vorbek_ftue_03,
                                            OverlayPageIdentifier::vorbek_ftue_04,
                                            OverlayPageIdentifier::ftue_grapplex,
                                            OverlayPageIdentifier::ingame_combo_protected,
                                            OverlayPageIdentifier::ingame_mission,
                                            OverlayPageIdentifier::ingame_event,
                                            OverlayPageIdentifier::ingame_countdown,
                                            OverlayPageIdentifier::sprite_ingame_feedback,
                                            OverlayPageIdentifier::combo,
                                            OverlayPageIdentifier::ftue_dash_bar,
                                            OverlayPageIdentifier::ftue_text_box,
                                            OverlayPageIdentifier::gesture_success,
                                            OverlayPageIdentifier::gesture_taps,
                                            OverlayPageIdentifier::ingame_ringsbanked};

float ProfileMultiplier() { return PlayerState::Instance() ? PlayerState::Instance()->GlobalMultiplier : 1; }

} // namespace

// --- The page ---

void GameplayHud::OnStart() {
    OverlayPage::OnStart();
    DebugStatusBar::s_gameplayHUD = this;
    // A run starts while the page is still hidden, and can end while a team swap hides it.
    PQEventDispatch::RegisterInterest(EventNames::StartRunning, this);
    PQEventDispatch::RegisterInterest(EventNames::EndRunning, this);
}

void GameplayHud::Show(const Value& parameters) {
    OverlayPage::Show(parameters);
    for (const BusEventInfo* event : EventsWhileShown) PQEventDispatch::RegisterInterest(*event, this);
    if (IsDashCharged()) m_onDashRestoreFilledState.Raise();
    // The doubler may have ended during a team swap.
    const Character* runner = Team::RunningCharacter();
    if (runner && !runner->IsInScoreDoublerMode()) m_onDoubleScoreModeEnd.Raise();
    if (m_friendScorePendingToOpen)
        OverlaySystem::Instance()->ShowPage(OverlayPageIdentifier::ingame_friend_score);
    if (std::exchange(IsFirstGotoRun, false)) StartRoutine(ShowPreRunTipForAWhile());
}

void GameplayHud::HideComplete() {
    OverlayPage::HideComplete();
    for (const BusEventInfo* event : EventsWhileShown) PQEventDispatch::UnregisterInterest(*event, this);
    OverlaySystem& overlays = *OverlaySystem::Instance();
    if (!overlays.IsOpen(OverlayPageIdentifier::ingame_friend_score)) return;
    overlays.HidePage(OverlayPageIdentifier::ingame_friend_score);
    m_friendScorePendingToOpen = true;
}

void GameplayHud::OnFrame() {
    if (!Team::RunningCharacter()) return;
    const auto meters = static_cast<int32_t>(PlayerStats::GetStat(PlayerStats::Stat::DistanceRun_Run));
    if (m_distanceLabel) {
        m_distanceLabel->Distance = meters > MaxDistanceInMeters
                                        ? m_distanceKilometersFormatted.GetString(meters / 1000)
                                        : m_distanceMetersFormatted.GetString(meters);
    }
    if (const Dashing* dashing = Dashing::Instance()) DashFill = dashing->GetChargeProgress();
}

Routine GameplayHud::ShowPreRunTipForAWhile() {
    ShowPreRunTip(true);
    co_await Seconds(PreRunTipSeconds);
    ShowPreRunTip(false);
}

void GameplayHud::ShowPreRunTip(bool show) {
    if (Object* tip = Scenes::FindObject("ingame HUD/SafeZone/ZN_Pre_Run_Tip")) tip->SetActive(show);
}

bool GameplayHud::IsDashCharged() const { return Dashing::IsCharged(); }
bool GameplayHud::IsDashing() const { return Dashing::IsDashing(); }

// The tutorial has its own prompt for the dash. The meter can fill up while this page fades out, and then
// nothing would close the prompt.
void GameplayHud::ShowDashPrompt() {
    OverlaySystem& overlays = *OverlaySystem::Instance();
    const bool knowsDash = Preferences::GetInt(DashesWithPromptKey) + m_dashesWithPrompt >= DashesWithPrompt;
    if (overlays.IsOpen(*this) && !knowsDash && !FTUEManager::GameplayTutorialInProgress())
        overlays.ShowPage(OverlayPageIdentifier::ingame_dashchargedprompt);
}

// --- Events ---

void GameplayHud::Event_OnDashActivated() {
    if (OverlaySystem::Instance()->IsOpen(OverlayPageIdentifier::ingame_dashchargedprompt))
        ++m_dashesWithPrompt;
    m_onDashActivated.Raise();
}

void GameplayHud::Event_StartRunning() {
    m_running = true;
    m_highScoreReached = false;
    m_friendScorePendingToOpen = false; // hiding this page after the last run may have set it
    m_spriteInstance = nullptr;
    m_globalMultiplierBehaviour = nullptr;
    m_onDashEnded.Raise();
    m_onDoubleScoreModeEnd.Raise(); // the last run's doubler may have ended after this page was hidden
    IsFirstGotoRun = true;
}

void GameplayHud::Event_EndRunning(PlayerStateWriter&, const std::string&) {
    m_onDashEnded.Raise();
    if (m_highScoreReached) m_onHideHighScoreBadge.Raise();
    m_running = false;
    for (const OverlayPageIdentifier overlay : OverlaysClosedAtRunEnd)
        OverlaySystem::Instance()->HidePage(overlay);
    m_friendScorePendingToOpen = false;
    // Not earlier, because writing a file could delay a frame of the run.
    if (const int32_t dashes = std::exchange(m_dashesWithPrompt, 0))
        Preferences::SetInt(DashesWithPromptKey, Preferences::GetInt(DashesWithPromptKey) + dashes);
}

void GameplayHud::Event_ShowMissionCompleted(Mission& mission) {
    MissionText = mission.Description();
    m_onMissionCompleted.Raise();
}

void GameplayHud::Event_ShowEventCompleted(const std::string& headerText, const std::string& displayText) {
    EventHeaderText = headerText;
    EventText = displayText;
    m_onEventCompleted.Raise();
}

// --- The score ---

int64_t GameplayHud::CurrentScore() {
    const Scoring* scoring = Scoring::Instance();
    if (!scoring) return 0;
    const int64_t score = scoring->GetTotalScore();
    // After the end of the run nothing would hide the badge again.
    if (m_running && !m_highScoreReached && score > scoring->PreviousBestScore()) {
        m_highScoreReached = true;
        if (scoring->PreviousBestScore() > 0) m_onHighscoreReached.Raise();
    }
    return score;
}

int32_t GameplayHud::CurrentRings() const {
    return Scoring::NotNull() ? Scoring::Instance()->CurrentHeldRings() : 0;
}

int32_t GameplayHud::CurrentKorrinRings() const {
    const auto* profile = Zephrun::PlayerState::Instance();
    if (!profile) return 0;
    const int64_t collected = PlayerStats::GetStat(PlayerStats::Stat::KRRCollected_Run);
    const int64_t unpaid = PlayerStats::GetStat(PlayerStats::Stat::KRRCollected_BetweenRevives);
    return static_cast<int32_t>(unpaid + std::min<int64_t>(collected - unpaid, profile->KorrinRings()));
}

// --- The multiplier ---

const std::string& GameplayHud::BaseGlobalMultiplier() {
    return m_baseMultiplierString.GetString(ProfileMultiplier());
}

const std::string& GameplayHud::UpdatedGlobalMultiplier() {
    if (!m_spriteInstance) {
        SpriteInstance* sprite;
        m_globalMultiplierBehaviour =
            SpriteInventory::GetEquippedBehaviour<GlobalMultiplierBehaviour>(sprite);
        if (sprite) m_spriteInstance = sprite->shared_from_this();
    }
    float multiplier = ProfileMultiplier() + SpriteMultiplierValue();
    if (const Scoring* scoring = Scoring::Instance()) multiplier += scoring->TurboBoostScoreForThisRunOnly();
    const Character* runner = Team::RunningCharacter();
    if (runner && runner->IsInScoreDoublerMode()) multiplier *= 2;
    return m_updatedMultiplierString.GetString(multiplier);
}

float GameplayHud::ScoreDoublerModeRemaining() const {
    const Character* runner = Team::RunningCharacter();
    return runner ? runner->ScoreDoublerModeRemaining() : 0;
}

std::shared_ptr<Picture> GameplayHud::SpriteMultiplierImage() const {
    return m_spriteInstance ? m_spriteInstance->DisplayImage() : nullptr;
}

Color GameplayHud::SpriteMultiplierColor() const {
    return m_spriteInstance ? m_spriteInstance->Parent().PrimaryColour() : Color::Rgb(0x000000);
}

float GameplayHud::SpriteMultiplierValue() const {
    return m_globalMultiplierBehaviour
               ? m_globalMultiplierBehaviour->GetExtraMultiplier(m_spriteInstance.get(), false)
               : 0;
}

const std::string& GameplayHud::SpriteMultiplierValueAsPercentageString() {
    return m_spritePercentageString.GetString(SpriteMultiplierValue() * 100);
}

// --- The live event ---

bool GameplayHud::ProgressEventIsActive() const {
    const auto event = EventsController::LastActiveEvent();
    return EventsController::HasEnrolledEvent() && event && event->GetNumProgressRewards() > 0;
}

const std::string& GameplayHud::CurrentEvent() const { return EventsController::GetEnrolledEventTitle(); }

int64_t GameplayHud::CurrentEventScore() const {
    const auto event = EventsController::LastActiveEvent();
    return event ? event->Progress() : 0;
}

float GameplayHud::CurrentEventProgress() const {
    const auto event = EventsController::LastActiveEvent();
    return event ? event->PercentageComplete() / 100 : 0;
}

bool GameplayHud::ShowsEventScore() const { return EventsController::HasEnrolledEvent(); }

bool GameplayHud::EventUsingSprite() const {
    const auto event = EventsController::LastActiveEvent();
    SpriteInstance* sprite;
    return event && !event->Def().SpecialBoss().empty() &&
           SpriteInventory::GetEquippedBehaviour<BossDamageMultiplier>(sprite);
}

bool GameplayHud::EventScoreOverThousand() const {
    const auto event = EventsController::LastActiveEvent();
    return event && event->GetLocalPlayerScore() >= 1000;
}

} // namespace Zephrun
