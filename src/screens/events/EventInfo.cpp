#include "screens/events/EventInfo.h"

#include "core/events/PQEventDispatch.h"
#include "platform/interface/Image.h"
#include "platform/interface/LineLayout.h"
#include "platform/interface/ScrollView.h"
#include "platform/interface/Text.h"
#include "profile/PlayerState.h"
#include "profile/prizes/PrizeManager.h"
#include "screens/events/EventInfoThemeUpdater.h"
#include "screens/events/EventPopUp.h"
#include "screens/events/EventPrizebox.h"
#include "screens/events/EventProgress.h"
#include "screens/events/EventThemeController.h"
#include "screens/leaderboards/LeaderboardUIController.h"
#include "server/ServerDispatch.h"
#include "server/ServerDispatchEvents.h"
#include "server/records/EventRecords.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLanguage.h"
#include "store/events/EventsController.h"
#include "store/tickets/TicketManager.h"
#include "ui/dialogs/EventEnterDialog.h"
#include "ui/dialogs/TicketsDialog.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/stacks/MenuSystem.h"
#include "ui/stacks/OverlaySystem.h"
#include "ui/widgets/OptionalParts.h"

namespace Zephrun {

DESCRIBE(EventInfo, MenuPage, Event_EventDataUpdated, Setup, StartEvent, SetupTabLeaderboard, IsClosed,
         HasTakenPart, IsOpenToNewcomer, LentRunner, LentRunnerName, IsRunnerLent, IsRunnerOwn, GetRefresh,
         AwardGap, m_label, m_timeLeft, m_progressScrollPanel, m_leaderboardPanel, m_progress, m_daily,
         m_global, m_progressBar, m_run, m_closedText, m_tutorialContent, m_topTutorialText,
         m_bottomTutorialText, m_eventRewardPrefab, m_eventRewardParent, m_leagueRankIcon, m_topPrizeImage,
         m_tabProgressText, m_tabUILeaderboard, m_themeUpdater, m_runCost, m_leagueRank, m_leagueRankText,
         m_toggleLeaderboardButton, m_topContentProgress, m_topContentRanking, m_topContentRankingText,
         m_tabProgressEvent, m_tabProgressInfo, m_tabGlobalEvent, m_tabGlobalInfo, m_OnOutOfTickets,
         m_onShowAfterRun, m_awardGap)

namespace {

using EventKind = Event::Classification;

} // namespace

std::shared_ptr<Event> EventInfo::ShownEvent() {
    return s_myEvent() ? s_myEvent() : EventsController::EventRunEnded();
}

bool EventInfo::HasTakenPart() {
    const std::shared_ptr<Zephrun::Event> event = ShownEvent();
    return event && event->PlayerProgress() > 0;
}

CharacterDefines::Type EventInfo::LentRunner() {
    const std::shared_ptr<Zephrun::Event> event = ShownEvent();
    return event ? event->Def().SpecialLineUp()[1] : CharacterDefines::Type::None;
}

std::string EventInfo::LentRunnerName() {
    return PQLanguage::GetText(CharacterDefines::GetLocalisedName(LentRunner()));
}

bool EventInfo::IsRunnerLent() {
    const std::shared_ptr<Zephrun::Event> event = ShownEvent();
    return event && event->Def().HasSpecialLineUp();
}

void EventInfo::SetText(Object* object, const std::string& text) {
    if (Text* const label = object ? object->Get<Text>() : nullptr) label->text = text;
}

float EventInfo::CalcPlayersRankPosition(const Zephrun::Event& event, float entryHeight, float award_gap) {
    int32_t position = 0, total = 0;
    event.LocalPlayerRanking(position, total);
    if (position < 0) return 0;
    const int32_t gaps = event.GetNumRankingRewards() - event.CalcRewardIndexFromRank(position);
    return static_cast<float>(gaps) * award_gap + static_cast<float>(position) * entryHeight;
}

// --- Opening and closing the page ---

void EventInfo::OnCreate() {
    MenuPage::OnCreate();
    s_instance = this;
    if (!m_themeUpdater) m_themeUpdater = Get<EventInfoThemeUpdater>();
}

void EventInfo::Show(const Value& parameters) {
    MenuPage::Show(parameters);
    if (!MenuSystem::Instance()->CanMoveBack()) m_onShowAfterRun.Raise();
}

void EventInfo::Hide() {
    PQEventDispatch::UnregisterInterest(EventNames::EventDataUpdated, this);
    MenuPage::Hide();
}

// --- The content ---

void EventInfo::Setup() {
    m_refresh = 0;
    m_refreshTime = EventsController::EventRefreshTime();
    const std::shared_ptr<Zephrun::Event> event = ShownEvent();
    if (!event) return;
    // After the controller, which stores the results in the events.
    PQEventDispatch::RegisterInterest(EventNames::EventDataUpdated, this, PQEventDispatch::Priority::Lowest);

    SetPartText(m_label, event->Title());
    m_shownSeconds = std::numeric_limits<int64_t>::min();
    m_shownReason = {};
    ShowTimeLeft(*event);
    m_runCost.Set(event->Cost());
    ShowLeague(*event);
    DoEventContainer(event);
    ShowRunButton(event.get());
    DoTabElements(*event);

    const bool isRanking = event->EventClassification() == EventKind::Ranking;
    m_topContentProgress.Set(!isRanking);
    m_topContentRanking.Set(isRanking);
    m_topContentRankingText.Set(event->Info());
    if (m_topPrizeImage) {
        std::string productId;
        int32_t quantity = 0;
        event->TopPrize(productId, quantity);
        if (auto picture = PrizeManager::FindPicture(productId)) m_topPrizeImage->sprite = std::move(picture);
    }
    if (m_progressBar) m_progressBar->Refresh();

    ApplyTheme(*event);

    const float remaining = std::chrono::duration<float>(event->TimeRemaining()).count();
    if (!event->HasFinished() && remaining < EventsController::EventHurryUpWarningTime()) {
        EventPopUp::ShowNext(EventPopUp::PopUpType::HurryUp);
        OverlaySystem::Instance()->ShowPage(OverlayPageIdentifier::event_pop_up);
    }
}

// The game asks for an event's results when it opens the page, and they may arrive later than Setup().
void EventInfo::Event_EventDataUpdated(const EventDataResponse& response) {
    const std::shared_ptr<Zephrun::Event> event = ShownEvent();
    if (!event || MenuSystem::Instance()->CurrentPage() != this ||
        !std::ranges::count(response.m_eventDatas, event->EventId(), &EventData::m_eventId))
        return;
    if (EventsController::HasEnrolledEvent()) return; // a run is starting, and the page is about to close
    if (m_progressBar) m_progressBar->Refresh();
    if (m_tabUILeaderboard && m_tabUILeaderboard->Owner().IsActiveInHierarchy())
        SetupTabLeaderboard();
    else
        DoEventContainer(event);
}

void EventInfo::ApplyTheme(const Zephrun::Event& event) const {
    const EventThemeController* const themes = EventThemeController::Instance();
    if (!m_themeUpdater || !themes) return;
    m_themeUpdater->ApplyTheme(
        themes->GetThemeSettings(EventThemeController::m_eventInfoMenuStateId, event.Def().SpecialTheme()));
}

void EventInfo::ShowLeague(const Zephrun::Event& event) {
    const bool hasLeague = event.EventClassification() == EventKind::Ranking;
    m_leagueRank.Set(hasLeague);
    if (!hasLeague) return;
    // Leagues without a name are numbered.
    const int32_t rank = ServerDispatchEvents::PlayerRank();
    const std::string name = EventsController::GetEventRankString(rank);
    m_leagueRankText.Set(name.empty() ? ToText(rank, ",") : name);
    if (m_leagueRankIcon && event.RankIcon()) m_leagueRankIcon->sprite = event.RankIcon();
}

void EventInfo::DoEventContainer(const std::shared_ptr<Zephrun::Event>& event) {
    for (const Ref<Object>& panel : {m_progress, m_daily, m_global, m_tutorialContent})
        ShowPart(panel, false);
    const EventKind kind = event->EventClassification();
    const bool hasTutorial = ShowTutorial(*event);
    const bool showsLeaderboard = !hasTutorial && kind == EventKind::Ranking && m_leaderboardPanel;
    // After a run, an event without a ranking lists its player alone.
    const int32_t numEntries = event->GetNumEntriesInLeaderboard();
    const bool isPlayerAlone =
        kind == EventKind::Progress && numEntries == 1 && event->GetNumRankingRewards() == 0;
    const bool hasSecondList = !hasTutorial && numEntries > 0 && !isPlayerAlone &&
                               (kind == EventKind::Progress || kind == EventKind::Global);
    m_toggleLeaderboardButton.Set(hasSecondList);
    if (m_progressScrollPanel) ShowPart(m_progressScrollPanel->Owner().Parent(), !showsLeaderboard);
    ShowPart(m_leaderboardPanel, showsLeaderboard);
    if (hasTutorial) return;
    if (kind == EventKind::Progress) ShowProgress(m_progress, event);
    if (kind == EventKind::Daily) ShowProgress(m_daily, event);
    if (kind == EventKind::Global) ShowProgress(m_global, event);
    if (!showsLeaderboard) return;
    if (auto* const list = m_leaderboardPanel->Get<LeaderboardUIController>())
        list->SetupLeaderboard(false, event, false);
}

bool EventInfo::ShowTutorial(const Zephrun::Event& event) {
    const std::string& top = event.Def().TutorialStringTop();
    const std::string& bottom = event.Def().TutorialStringBottom();
    if (event.GetNumEntriesInLeaderboard() > 0 || top.empty() || bottom.empty() || !m_tutorialContent)
        return false;
    m_tutorialContent->SetActive(true);
    SetPartText(m_topTutorialText, PQLanguage::GetTextByName(top));
    SetPartText(m_bottomTutorialText, PQLanguage::GetTextByName(bottom));
    return true;
}

void EventInfo::ShowRunButton(const Zephrun::Event* event) {
    if (!m_run) return;
    bool isVisible =
        event && event->HasStarted() && !event->HasExpired() && !event->HasFinished() && event->IsEligible();
    // A visible button stays without tickets, because it then offers some.
    if (isVisible && !m_run->IsActive()) isVisible = TicketManager::CanRunEvent(*event);
    if (m_run->IsActive() != isVisible) m_run->SetActive(isVisible);
    if (event && !isVisible) ShowWhyClosed(*event);
}

void EventInfo::ShowWhyClosed(const Zephrun::Event& event) {
    using enum LanguageStringIdentifier;
    const LanguageStringIdentifier reason = event.HasExpired()    ? EVENT_LABEL_FINISHED
                                            : event.HasFinished() ? EVENT_COMPLETE // its goal is met
                                            : !event.IsEligible() ? CHARACTER_UNLOCK_REQUIREMENTS
                                            : !event.HasStarted() ? EVENT_LABEL_COMING_SOON
                                                                  : LABEL_TICKET_OUT;
    if (std::exchange(m_shownReason, reason) == reason || !m_closedText) return;
    m_closedText->text = Format(PQLanguage::GetText(reason), event.Def().RequiredXP());
}

void EventInfo::DoTabElements(const Zephrun::Event& event) {
    const bool isGlobal = event.EventClassification() == EventKind::Global;
    const bool isProgress = event.EventClassification() == EventKind::Progress;
    m_tabGlobalEvent.Set(isGlobal);
    m_tabGlobalInfo.Set(isGlobal);
    m_tabProgressEvent.Set(isProgress);
    m_tabProgressInfo.Set(isProgress);
    if (isProgress) SetPartText(m_tabProgressText, event.Info());
    if (isGlobal || isProgress) SetupTabLeaderboard();
}

void EventInfo::SetupTabLeaderboard() {
    // An inactive list cannot scroll to the player, so it is filled when its tab opens.
    const std::shared_ptr<Zephrun::Event> event = ShownEvent();
    if (event && m_tabUILeaderboard && m_tabUILeaderboard->Owner().IsActiveInHierarchy())
        m_tabUILeaderboard->SetupLeaderboard(false, event, false);
}

void EventInfo::ShowProgress(const Ref<Object>& panel, const std::shared_ptr<Zephrun::Event>& event) {
    const bool isNewList = event != m_lastEventProcessed;
    ShowPart(panel, true);
    CreateEventRewardList(event);
    if (!panel || !m_progressScrollPanel) return;
    if (auto* const column = panel->Get<VerticalLayout>()) column->LayOutNow();
    m_progressScrollPanel->content = panel->Get<Rectangle>();
    // The server's answer must not scroll a list that the player is reading.
    if (isNewList) m_progressScrollPanel->SetPosition({0, 1}); // the first box
}

void EventInfo::CreateEventRewardList(const std::shared_ptr<Zephrun::Event>& event) {
    if (event == m_lastEventProcessed) {
        for (const Ref<EventPrizebox>& box : m_eventRewardList)
            if (box) box->Owner().SetActive(true);
        return;
    }
    for (const Ref<EventPrizebox>& box : m_eventRewardList)
        if (box) Object::Destroy(&box->Owner());
    m_eventRewardList.clear();
    m_lastEventProcessed = event;
    if (!m_eventRewardPrefab || !m_eventRewardParent) return;
    for (int32_t i = 0; i < event->GetNumProgressRewards(); ++i) {
        Object& copy = m_eventRewardPrefab->Copy(m_eventRewardParent.Get());
        copy.SetActive(true);
        auto* const box = copy.Get<EventPrizebox>();
        if (!box) continue;
        box->SetPrize(i);
        m_eventRewardList.emplace_back(box);
    }
}

// --- Every frame ---

void EventInfo::OnFrame() {
    MenuPage::OnFrame();
    if (MenuSystem::Instance()->CurrentPage() != this) return;
    const std::shared_ptr<Zephrun::Event> event = ShownEvent();
    if (!event) return;
    ShowTimeLeft(*event);
    m_refreshTime -= Time::Delta();
    if (m_refreshTime <= 0) {
        const bool isGlobal = event->EventClassification() == EventKind::Global;
        if (isGlobal && m_progressBar) m_progressBar->Refresh();
        ++m_refresh;
        m_refreshTime += EventsController::EventRefreshTime();
    }
    ShowRunButton(event.get());
}

void EventInfo::ShowTimeLeft(const Zephrun::Event& event) {
    const int64_t seconds = event.CountdownSeconds();
    if (std::exchange(m_shownSeconds, seconds) == seconds || !m_timeLeft) return;
    m_timeLeft->text = event.TimeStatus();
}

// --- Starting a run ---

void EventInfo::StartEvent() {
    const std::shared_ptr<Zephrun::Event> event = ShownEvent();
    if (!event) return;
    if (!TicketManager::CanRunEvent(*event)) {
        TicketsDialog::SetCurrentEvent(event);
        DialogSystem::Instance()->EnqueuePage(DialogPageIdentifier::tickets);
        return;
    }
    if (!ServerDispatch::EnsureConnectionNotifyUser(&EventInfo::WarnAboutNoInternetConfirm)) return;
    if (PlayerState::Instance()->Tickets <= event->Cost()) m_OnOutOfTickets.Raise();

    EventEnterDialog::SetEvent(event);
    if (EventsController::HasEnteredEvent(event->EventId())) return EventEnterDialog::EventCommence(event);
    // The answer can arrive in the next frame, and the dialog must be listening by then.
    DialogSystem::Instance()->ShowPage(
        DialogPageIdentifier::event_enter, {}, [id = event->EventId()](GuiPage&) {
            if (ServerDispatchEvents* const server = ServerDispatchEvents::Instance()) server->EnterEvent(id);
        });
}

void EventInfo::WarnAboutNoInternetConfirm() {
    MenuSystem::Instance()->MoveToPage(MenuPageIdentifier::landing);
}

} // namespace Zephrun
