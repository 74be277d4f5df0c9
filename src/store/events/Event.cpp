#include "store/events/Event.h"

#include "content/scoring/Scoring.h"
#include "core/events/PQEventDispatch.h"
#include "core/save/PQPropertyList.h"
#include "core/time/PQTime.h"
#include "core/values/Saturating.h"
#include "platform/drawing/pictures/Picture.h"
#include "platform/objects/Random.h"
#include "profile/PlayerState.h"
#include "profile/PlayerStateWriter.h"
#include "runner/character/Team.h"
#include "screens/events/EventInfo.h"
#include "screens/events/EventPopUp.h"
#include "server/ServerDispatch.h"
#include "server/ServerDispatchEvents.h"
#include "shell/flow/GameFlow.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLanguage.h"
#include "shell/text/PQLanguageStrings.h"
#include "shell/text/TimeDisplayUtility.h"
#include "store/events/EventLeaderboard.h"
#include "store/events/EventsController.h"
#include "track/builder/TracksManager.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/stacks/MenuSystem.h"
#include "ui/stacks/OverlaySystem.h"

namespace Zephrun {

DESCRIBE_ROWS(Event, Event_StartRunning, Event_EndRunning, Event_TeamSwapCharacterSelected)
const ClassInfo Event::s_class("Event", {}, nullptr, Described::rows);

namespace {

using TextId = LanguageStringIdentifier;

// The warning is due for this many seconds, so it does not appear when the page is opened later.
constexpr float warningPeriod = 0.25f;

// The largest progress that the server can report. The other players' growth, which has the same limit, and
// the scores of the player's runs are added to it.
constexpr int64_t maxProgress = std::numeric_limits<int64_t>::max() / 4;

// The track stops before "EndRunning" reaches the events. For the flow, the run may still be in progress
// then.
bool IsTrackRunning() {
    const TracksManager* const tracks = TracksManager::Instance();
    return tracks && tracks->IsRunning();
}

PlayerSnapshot TeamOfRun() {
    const Scoring* const scoring = Scoring::Instance();
    return scoring ? scoring->GetStartingTeamSnapshot().toServerSnapshot() : PlayerSnapshot();
}

void OpenPopUp(EventPopUp::PopUpType message) {
    EventPopUp::ShowNext(message);
    OverlaySystem::Instance()->ShowPage(OverlayPageIdentifier::event_pop_up);
}

bool IsOnPage(MenuPageIdentifier page) {
    return DialogSystem::Instance()->Empty() && MenuSystem::Instance()->CurrentPageID() == page;
}

} // namespace

Event::Event(std::shared_ptr<EventDefinition> definition) : m_definition(std::move(definition)) {
    PQEventDispatch::RegisterInterest(EventNames::EndRunning, this);
    PQEventDispatch::RegisterInterest(EventNames::StartRunning, this);
}

void Event::UpdateDefinition(std::shared_ptr<EventDefinition> definition) {
    m_definition = std::move(definition);
    m_cachedInfo.clear();
    m_timeStatus = m_timeRemainingSimple = {};
}

// --- Times ---

TimeSpan Event::TimeRemaining() const { return m_definition->Expiry() - PQTime::Now(); }

bool Event::HasExpired() const { return m_definition->IsClosed() || TimeRemaining() < TimeSpan(0); }

bool Event::IsEligible() const {
    const PlayerState* const profile = PlayerState::Instance();
    return profile && profile->GetXPLevel() + 1 >= m_definition->RequiredXP();
}

// --- Texts and pictures ---

const std::string& Event::Info() const {
    if (m_cachedInfo.empty() && PQLanguageStrings::IsLoaded())
        m_cachedInfo = Format(m_definition->InfoFormat(), Target());
    return m_cachedInfo;
}

const std::string& Event::TimeStatus() const {
    enum Phase { Over, NotStarted, Running, AwaitingResult };
    const TimeSpan untilStart = TimeUntilStart(), remaining = TimeRemaining();
    Phase phase = Over;
    if (!m_definition->IsClosed()) {
        if (untilStart > TimeSpan(0))
            phase = NotStarted;
        else if (remaining > TimeSpan(0))
            phase = Running;
        else if (EventClassification() != Classification::Daily &&
                 EventsController::HasEnteredEvent(EventId()))
            phase = AwaitingResult;
    }
    const TimeSpan shown = phase == NotStarted ? untilStart : phase == Running ? remaining : TimeSpan(0);
    const int64_t key = std::chrono::floor<std::chrono::seconds>(shown).count() * 4 + phase;
    if (std::exchange(m_timeStatus.Key, key) == key) return m_timeStatus.Text;
    if (phase == NotStarted)
        m_timeStatus.Text = TimeDisplayUtility::FormatTimeStartsIn(shown);
    else if (phase == Running)
        m_timeStatus.Text = TimeDisplayUtility::FormatTimeRemaining(shown);
    else if (phase == AwaitingResult)
        m_timeStatus.Text = PQLanguage::GetText(TextId::LABEL_TIME_WAITING);
    else
        m_timeStatus.Text = PQLanguage::GetText(TextId::LABEL_TIME_EXPIRED);
    return m_timeStatus.Text;
}

int64_t Event::CountdownSeconds() const {
    return std::chrono::floor<std::chrono::seconds>(HasStarted() ? TimeRemaining() : TimeUntilStart())
        .count();
}

const std::string& Event::TimeRemainingSimple() const {
    enum Phase { Over, Running, Closed };
    const TimeSpan remaining = TimeRemaining();
    const Phase phase = m_definition->IsClosed() ? Closed : remaining > TimeSpan(0) ? Running : Over;
    const int64_t seconds =
        phase == Running ? std::chrono::floor<std::chrono::seconds>(remaining).count() : 0;
    const int64_t key = seconds * 3 + phase;
    if (std::exchange(m_timeRemainingSimple.Key, key) == key) return m_timeRemainingSimple.Text;
    if (phase == Running)
        m_timeRemainingSimple.Text = TimeDisplayUtility::FormatTimeRemainingSimple(remaining);
    else
        m_timeRemainingSimple.Text =
            phase == Closed ? PQLanguage::GetText(TextId::LABEL_TIME_EXPIRED) : std::string();
    return m_timeRemainingSimple.Text;
}

std::shared_ptr<Picture> Event::Image() const {
    if (m_bannerImage) return m_bannerImage;
    return m_definition->Criteria() ? m_definition->Criteria()->Image() : nullptr;
}

// --- The course of a run ---

void Event::Enrol() {
    m_enrolled = true;
    // A ranking event counts the best run, and the leaderboard keeps it.
    if (EventClassification() == Classification::Ranking) m_progress = 0;
    StoreLeaderboardPosition();
    if (m_rankAtStart == -1) m_rankAtStart = ServerDispatchEvents::PlayerRank();
    if (const Team* team = Team::Instance()) m_currentCharacterType = team->CurrentCharacterType();
    if (m_definition->RequiredCharacter() != CharacterDefines::Type::None)
        PQEventDispatch::RegisterInterest(EventNames::TeamSwapCharacterSelected, this);
    if (m_definition->Criteria()) m_storedProgress = m_definition->Criteria()->GetStartingProgress();
    m_storedScore = 0;
}

void Event::Event_StartRunning() {
    if (!m_enrolled) return;
    EventsController::SetLastActiveEvent(weak_from_this().lock());
    m_running = true;
    // The team may have changed since the player entered.
    if (const Team* team = Team::Instance()) m_currentCharacterType = team->CurrentCharacterType();
    m_rewardProgress = GetNumProgressRewardsCompleted();
}

bool Event::HasScoreCriteria() const {
    return m_definition->Criteria() &&
           m_definition->Criteria()->Type() == MissionCriteria::CriteriaType::CriteriaScore;
}

int64_t Event::LiveScore() const {
    const CharacterDefines::Type required = m_definition->RequiredCharacter();
    if (required != CharacterDefines::Type::None && required != m_currentCharacterType) return 0;
    return m_definition->Criteria()->GetProgress() - m_storedProgress;
}

int64_t Event::RunScore() const { return m_definition->Criteria() ? m_storedScore + LiveScore() : 0; }

void Event::Event_TeamSwapCharacterSelected() {
    const CharacterDefines::Type required = m_definition->RequiredCharacter();
    if (required == CharacterDefines::Type::None) return;
    const MissionCriteria* const criteria = m_definition->Criteria();
    if (criteria) m_storedScore += LiveScore();
    m_currentCharacterType = Team::Instance()->CurrentCharacterType();
    if (criteria) m_storedProgress = criteria->GetProgress();
}

void Event::Update() {
    if (HasFinished()) return;
    if (EventClassification() == Classification::Global) {
        const double step = m_globalVelocity / 3600 * Time::Delta();
        m_othersGrowth =
            m_definition->UpdateScoreNotAdd() ? std::max(m_othersGrowth, step) : m_othersGrowth + step;
    }
    if (m_running) ReportCompletedTiers();
    if (HasExpired()) {
        if (PQTime::IsConfirmed()) ConcludeEvent(true); // a wrong clock must not end the event for good
    } else if (!m_enrolled && IsDailyGoalReached()) {
        ConcludeEvent(false); // a restart forgets that it was concluded
    } else {
        WarnShortlyBeforeTheEnd();
    }
}

bool Event::IsDailyGoalReached() const {
    return EventClassification() == Classification::Daily && !m_leaderboard && m_progress > 0 &&
           m_progress >= Target();
}

void Event::ReportCompletedTiers() {
    const int32_t completed = GetNumProgressRewardsCompleted();
    if (completed <= m_rewardProgress) return;
    if (ServerDispatchEvents* const server = ServerDispatchEvents::Instance())
        server->AddGoalsReached(completed - m_rewardProgress);
    m_rewardProgress = completed;
    if (EventClassification() == Classification::Ranking) return;
    PQEventDispatch::GenerateEvent(
        EventNames::ShowEventCompleted,
        Format(PQLanguage::GetText(TextId::EVENT_STAGE_COMPLETE_HUD), completed),
        Format(m_definition->InfoFormat(), GetProgressReward(completed - 1)->Threshold()));
}

void Event::WarnShortlyBeforeTheEnd() const {
    const float remaining = std::chrono::duration<float>(TimeRemaining()).count();
    const float warningTime = EventsController::EventHurryUpWarningTime();
    if (remaining >= warningTime || remaining <= warningTime - warningPeriod) return;
    if (IsOnPage(MenuPageIdentifier::events)) OpenPopUp(EventPopUp::PopUpType::HurryUp);
}

void Event::CloseEvent() {
    m_definition->CloseEvent();
    ConcludeEvent(true);
}

void Event::ConcludeEvent(bool expired) {
    // The run that the player has just paid for still counts, also while it is being prepared.
    if (!m_finished && !m_enrolled && !IsTrackRunning()) {
        m_finished = true;
        if (expired && IsOnPage(MenuPageIdentifier::Events_Info) && EventInfo::Event().get() == this)
            OpenPopUp(EventPopUp::PopUpType::TimesUp);
        EventsController::DelayedRefreshEventData(EventId(), 256 + Random::Range(0.0f, 128.0f), true);
    }
    if (EventsController::HasEnteredEvent(EventId()))
        EventsController::SetAskToEnableEventFinishNotification(true);
}

void Event::Event_EndRunning(PlayerStateWriter& writer, const std::string& reason) {
    if (!m_enrolled) return;
    m_running = false;
    EventsController::SetEventRunEnded(weak_from_this().lock());
    if (reason == GameFlow::EndReason::Cancelled)
        m_storedScore = 0;
    else
        ReportRun(writer, RunScore(), TeamOfRun());
    m_enrolled = false;
    if (m_definition->IsClosed())
        ConcludeEvent(true);
    else if (IsDailyGoalReached())
        ConcludeEvent(false);
}

void Event::ReportRun(PlayerStateWriter& writer, int64_t score, const PlayerSnapshot& team) {
    using enum PlayerStats::GenericStat;
    constexpr std::array statistics{ProgressEventPlayed, RankingEventPlayed, DailyEventPlayed,
                                    GlobalEventPlayed};
    PlayerStats::IncreaseStatBy(statistics.at(static_cast<std::size_t>(EventClassification())), 1);
    if (!EventsController::HasEverEnteredEvent()) writer.PlayerState.SetFirstEventPlayTime(PQTime::Now());

    EventScoreReport report;
    report.m_eventId = EventId();
    report.m_score = m_definition->UpdateScoreNotAdd() ? std::max<int64_t>(0, score - m_progress) : score;
    report.m_snapshot = team;
    writer.AttachEventScoreData(report);
    writer.PlayerState.AddEnteredEvent(EventId());
    SetupNotifications();

    m_progress = Combine(m_progress, score);
    m_globalProgress = Combine(m_globalProgress, score);
    const bool hasLeaderboard =
        EventClassification() == Classification::Progress || EventClassification() == Classification::Ranking;
    if (!m_leaderboard && hasLeaderboard) m_leaderboard = std::make_shared<EventLeaderboard>();
    if (m_leaderboard) m_leaderboard->UpdateScore(ServerDispatch::SafeLocalPlayerID(), m_progress, "-");
    PQEventDispatch::GenerateEvent(EventNames::OnEventCompleted);
}

// --- Progress ---

int64_t Event::Combine(int64_t stored, int64_t run) const {
    return m_definition->UpdateScoreNotAdd() ? std::max(stored, run) : stored + run;
}

int64_t Event::ProgressEstimate() const {
    const auto othersGrowth = std::clamp<int64_t>(SaturatingCast<int64_t>(m_othersGrowth), 0, maxProgress);
    return Combine(BandScore(), othersGrowth);
}

int64_t Event::BandScore() const {
    const bool isGlobal = EventClassification() == Classification::Global;
    return Combine(isGlobal ? m_globalProgress : m_progress, m_running ? RunScore() : 0);
}

float Event::PercentageComplete() const {
    if (Target() <= 0) return 0;
    // Dividing first would make 59 of 100 slightly less than 59%, and pages cut the fraction.
    return std::min(100.0f, static_cast<float>(ProgressEstimate()) * 100 / static_cast<float>(Target()));
}

void Event::SetProgress(int64_t progress) {
    progress = std::clamp<int64_t>(progress, 0, maxProgress);
    if (!m_enrolled)
        m_progress = progress;
    else if (EventClassification() != Classification::Ranking)
        m_progress = std::max(m_progress, progress); // the last run's score may not have been sent yet
}

void Event::SetGlobalProgress(int64_t progress, int64_t progressPerHour) {
    m_globalProgress = std::clamp<int64_t>(progress, 0, maxProgress);
    m_globalVelocity = static_cast<double>(progressPerHour);
    m_othersGrowth = 0;
}

void Event::SetupNotifications() const {
    if (PlayerState::Instance())
        m_definition->SetupNotifications(false, EventsController::HasEnteredEvent(EventId()));
}

// --- Saving ---

void Event::OnPropertyStoreSave(PQPropertyList& propertyList, std::string_view prefix) const {
    m_definition->OnPropertyStoreSave(propertyList, prefix);
    propertyList.AddProperty(Format("{0}Event_Progress", prefix), m_progress);
    propertyList.AddProperty(Format("{0}Event_RankAtStart", prefix), m_rankAtStart);
    EventLeaderboard::OnPropertyStoreSave(m_leaderboard ? *m_leaderboard : EventLeaderboard(), propertyList,
                                          prefix);
    EventSegments::OnPropertyStoreSave(m_segments ? &*m_segments : nullptr, propertyList, prefix);
}

std::shared_ptr<Event> Event::OnPropertyStoreLoad(const PQPropertyList& propertyList,
                                                  std::string_view prefix) {
    auto definition = std::make_shared<EventDefinition>();
    definition->OnPropertyStoreLoad(propertyList, prefix);
    auto event = std::make_shared<Event>(std::move(definition));
    event->SetProgress(propertyList.AsLong(Format("{0}Event_Progress", prefix)));
    event->m_rankAtStart = propertyList.AsInt(Format("{0}Event_RankAtStart", prefix), -1);
    EventLeaderboard leaderboard = EventLeaderboard::OnPropertyStoreLoad(propertyList, prefix);
    if (leaderboard.GetNumEntries() > 0)
        event->m_leaderboard = std::make_shared<EventLeaderboard>(std::move(leaderboard));
    const EventSegments segments = EventSegments::OnPropertyStoreLoad(propertyList, prefix);
    if (segments.GetNumEntries() > 0) event->m_segments = segments;
    return event;
}

} // namespace Zephrun
