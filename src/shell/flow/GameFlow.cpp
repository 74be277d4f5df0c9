#include "shell/flow/GameFlow.h"

#include "analytics/Telemetry.h"
#include "analytics/pipeline/GameAnalyticsCollector.h"
#include "content/sprites/SpriteLoader.h"
#include "core/events/PQEventDispatch.h"
#include "core/log/PQOutput.h"
#include "core/objects/Utilities.h"
#include "core/text/StringExtensions.h"
#include "debug/EditorLoader.h"
#include "platform/data/Resources.h"
#include "presentation/boss/BossLoader.h"
#include "presentation/tutorial/FTUEManager.h"
#include "profile/PlayerStateWriter.h"
#include "profile/PlayerStats.h"
#include "profile/missions/MissionManager.h"
#include "publisher/adverts/InterstitialAdsManager.h"
#include "runner/character/CharacterLoader.h"
#include "server/ServerDispatch.h"
#include "shell/flow/PauseSystem.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "store/events/Event.h"
#include "store/events/EventsController.h"
#include "track/builder/TracksManager.h"
#include "track/supply/TrackGeneratorTemplates.h"
#include "track/supply/TrackResourcesManager.h"
#include "ui/dialogs/DialogGeneralInformationHelper.h"
#include "ui/loading/GuiPageLoader.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/stacks/MenuSystem.h"
#include "ui/stacks/OverlaySystem.h"

#include <sstream>

DESCRIBE_ENUM(Zephrun::RunType, FreeRun, Mission, Event)

namespace Zephrun {

DESCRIBE(GameFlow, MonoSingleton<GameFlow>, Event_EndRunning, Event_OnPropertyStoreSave,
         Event_OnPropertyStoreLoad)

namespace {

constexpr float trackResetDelay = 1; // game seconds in which the track builder begins its rebuild
// In real seconds.
constexpr float resultsDelay = 0.25f;
constexpr float noInternetDialogDelay = 0.5f;
constexpr float longWait = 5;

// The names come from the server, so only those of existing zones are kept.
std::vector<std::string> ParseEventZones(std::string_view list) {
    std::vector<std::string> zones;
    std::istringstream names(StringExtensions::RemoveWhitespace(list));
    for (std::string name; std::getline(names, name, ',');) {
        if (TrackResourcesManager::ZoneExists(name))
            zones.push_back(name);
        else if (!name.empty())
            PQOutput::LogError(Format("The event's zone \"{0}\" does not exist and is skipped", name));
    }
    return zones;
}

const std::vector<std::string>& SelectEventZones(const EventDefinition& definition) {
    std::vector<std::string> zones = ParseEventZones(definition.SpecialZones());
    if (zones.empty()) return TrackResourcesManager::s_normalZones;
    return TrackResourcesManager::s_specialZones() = std::move(zones);
}

// `group` is a template group or its name. Returns false if it has no sections.
bool TryLoadMainTrackTemplates(auto group) {
    TrackGenerator& generator = *TracksManager::Instance()->GetTrackGenerator(Track::Type::Main);
    return TrackGeneratorTemplates::TryLoadTrackTemplatesIntoGenerator(group, generator);
}

} // namespace

void GameFlow::OnStart() {
    PQEventDispatch::RegisterInterest(EventNames::EndRunning, this);
    PQEventDispatch::RegisterInterest(EventNames::OnPropertyStoreSave, this);
    // After the live events.
    PQEventDispatch::RegisterInterest(EventNames::OnPropertyStoreLoad, this, PQEventDispatch::Priority::Low);
}

// --- Starting a run ---

void GameFlow::GameStartSelected(RunType type, std::shared_ptr<Event> currentEvent) {
    StartRoutine(RequestRun(type, std::move(currentEvent)));
}

Routine GameFlow::RequestRun(RunType type, std::shared_ptr<Event> currentEvent) {
    m_runIniting = true;
    if (MenuPage* page = MenuSystem::Instance()->CurrentPage()) page->SetInteractable(false);
    // A dialog that is still closing would lie over the curtain.
    while (DialogSystem::Instance()->IsTransitioning()) co_await NextFrame();
    m_waitingForSwipeIn = true;
    OverlaySystem::Instance()->ShowPage(OverlayPageIdentifier::game_swipe);
    LogIfStillWaitingFor("the page \"game_swipe\" to call TriggerLoading");
    while (m_waitingForSwipeIn) co_await NextFrame();

    // An event's score counts, and its boss has a tutorial of his own.
    if (currentEvent) FTUEManager::PostponeReplay();
    MenuSystem::Instance()->CloseAllPagesAndRequests();
    OverlaySystem::Instance()->LoadInGameOverlays(currentEvent.get());
    GuiPageLoader::LoadPermanently(DialogPageIdentifier::revive); // so that it opens without a delay
    if (currentEvent) {
        Routine reset = ResetTrackForEvent(currentEvent);
        co_await reset;
    } else {
        TracksManager::Instance()->ResetTrack(0, TrackResourcesManager::s_normalZones, true);
    }
    const EditorLoader* editor = EditorLoader::Find();
    if (editor && editor->m_forceBoss && !BossLoader::IsBossLoaded()) {
        Routine boss = LoadBoss();
        co_await boss;
    }
    LogIfStillWaitingFor("game time to run");
    co_await Seconds(trackResetDelay);
    Routine loading = RequestRunLoading(type);
    co_await loading;
    m_longWaitReport.Stop();

    // In the same frame as the event, which clears the last run's score. A mission would count it.
    MissionManager& missions = *MissionManager::Instance();
    if (type != RunType::Event)
        missions.StartMissions();
    else if (missions.IsActive()) // the player left the last run's results early
        missions.ProcessEndRun(MissionManager::BothChains);
    PQEventDispatch::GenerateEvent(EventNames::StartRunning);
    m_runIniting = false;
    m_runInProgress = true;
    GameAnalyticsCollector::RunStartEvent(type);
    OverlaySystem::Instance()->HidePage(OverlayPageIdentifier::game_swipe);
    StrarRunEvent(type, currentEvent);
    if (PauseSystem* pauses = PauseSystem::Instance()) pauses->PauseCoveredRun();
}

Routine GameFlow::ResetTrackForEvent(std::shared_ptr<Event> currentEvent) {
    const EventDefinition definition = currentEvent->Def(); // the server may update it during the wait
    TrackResourcesManager::Instance()->ClearOverrideSpeedDescriptor();
    const std::vector<std::string> zones = SelectEventZones(definition);
    if (definition.HasSpecialLineUp())
        CharacterLoader::SetSpecialCharacterLineUp(definition.SpecialLineUp());
    else
        CharacterLoader::SetRegularCharacterLineUp();

    bool hasOwnTemplates = TryLoadMainTrackTemplates(definition.Track());
    if (!definition.SpecialBoss().empty()) {
        Routine boss = LoadBoss();
        co_await boss;
        hasOwnTemplates = TryLoadMainTrackTemplates(TemplateGroups::Group::Boss);
    }
    TracksManager::Instance()->ResetTrack(0, zones, !hasOwnTemplates);
}

Routine GameFlow::LoadBoss() {
    LogIfStillWaitingFor("the boss");
    Routine loader = BossLoader::WaitOnInstance();
    co_await loader;
    Routine loading = BossLoader::LoadBoss(false);
    co_await loading;
    const BossController* boss = BossLoader::CurrentBoss();
    if (SpeedDescriptor* ladder = boss ? boss->GetSpeedDescriptor() : nullptr)
        TrackResourcesManager::Instance()->OverrideSpeedDescriptor(ladder);
}

Routine GameFlow::RequestRunLoading(RunType type) {
    LogIfStillWaitingFor("the zone to load");
    while (!TrackResourcesManager::IsLoaded()) co_await NextFrame();
    LogIfStillWaitingFor("the track to be built");
    while (!TracksManager::Instance()->IsReadyForRun()) co_await NextFrame();

    CharacterLoader::SetupDefault();
    CharacterLoader::Instance()->PerformCharacterLoading();
    if (CharacterLoader::Instance()->LoadedTeamSize() > 1) CharacterLoader::Instance()->PreloadModels();
    LogIfStillWaitingFor("the sprites to load");
    Routine sprites = SpriteLoader::PerformSpriteLoading();
    co_await sprites;

    Resources::ReleaseUnused();
    m_hasQuitFromRun = false;
    Telemetry::SetRunType(type);
}

void GameFlow::LogIfStillWaitingFor(std::string_view what) {
    if (!PQOutput::IsDevelopmentBuild()) return;
    m_longWaitReport.Stop();
    m_longWaitReport = StartRoutine(ReportLongWait(what));
}

Routine GameFlow::ReportLongWait(std::string_view what) {
    Routine wait = Utilities::WaitForRealSeconds(longWait);
    co_await wait;
    PQOutput::LogWarning(
        Format("The run has not started: it has been waiting {0} s for {1}", longWait, what));
}

// --- Ending a run ---

void GameFlow::EndRun(std::string transactionDescription, std::string_view reason) {
    PlayerStateWriter writer(std::move(transactionDescription)); // also records when a handler throws
    PQEventDispatch::GenerateEvent(EventNames::EndRunning, writer, std::string(reason));
    writer.Dispose();
}

void GameFlow::Event_EndRunning(PlayerStateWriter& writer, const std::string& reason) {
    if (PauseSystem::IsGamePaused()) m_hasQuitFromRun = true;
    MissionManager::Instance()->EndMissions(writer);
    if (BossLoader::IsBossLoaded()) BossLoader::UnLoadBoss();
    Telemetry::A4_EndRun(reason);
    Telemetry::A7_RunStageEnd(true);
    SendRunEndTracking(reason);
    m_openingResults = StartRoutine(OpenResults(resultsDelay));
    m_runInProgress = false;
    EndRunEvent(reason);
}

Routine GameFlow::OpenResults(float delay) {
    Routine wait = Utilities::WaitForRealSeconds(delay);
    co_await wait;
    DialogSystem& dialogs = *DialogSystem::Instance();
    while (!dialogs.Empty()) {
        // Another dialog may have covered it, so that it reopens now.
        if (dialogs.CurrentPageID() == DialogPageIdentifier::revive) dialogs.CloseCurrentPage();
        co_await NextFrame();
    }

    m_noInternetDetected = false;
    if (EventsController::EventRunEnded()) CheckForNoInternet();
    while (m_noInternetDetected || !dialogs.Empty()) co_await NextFrame();

    // A player who has watched an advert for a revive is not shown another one.
    if (PlayerStats::GetStat(PlayerStats::Stat::FreeVideoRevive_Run) == 0) {
        InterstitialAdsManager::RequestAd();
        co_await NextFrame();
    }
    MenuSystem::Instance()->MoveToPage(MenuPageIdentifier::results, true);
    Routine unloading = SpriteLoader::PerformSpriteUnloading();
    co_await unloading;
}

void GameFlow::CheckForNoInternet() {
    if (ServerDispatch::IsServerContactable()) return;
    m_noInternetDetected = true;
    StartRoutine(ShowNoInternetDialog());
}

Routine GameFlow::ShowNoInternetDialog() {
    Routine wait = Utilities::WaitForRealSeconds(noInternetDialogDelay);
    co_await wait;
    while (!DialogSystem::Instance()->Empty()) co_await NextFrame();

    DialogGeneralInformation::DisplayProperties question;
    question.m_titleID = ServerDispatch::GetConnectionTitle();
    question.m_informationLabelID = LanguageStringIdentifier::NO_INTERNET_END_RUN;
    question.m_positiveButtonLabelID = LanguageStringIdentifier::LABEL_FTUE_TRY_AGAIN;
    question.m_negativeButtonLabelID = LanguageStringIdentifier::ACTION_SKIP;
    question.m_confirmationCallback = [flow = Ref<GameFlow>(this)] {
        if (flow) flow->CheckForNoInternet();
    };
    DialogGeneralInformationHelper::OpenDialogGeneralInformation(question, false);
    m_noInternetDetected = false;
}

} // namespace Zephrun
