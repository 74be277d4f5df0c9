#include "screens/events/EventsMenu.h"

#include "platform/interface/Text.h"
#include "platform/objects/Time.h"
#include "platform/text/Format.h"
#include "profile/PlayerState.h"
#include "screens/events/EventBanner.h"
#include "server/ServerDispatch.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLanguage.h"
#include "store/events/EventsController.h"
#include "store/tickets/TicketManager.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/scrolling/ScrollRectCuller.h"
#include "ui/stacks/MenuSystem.h"
#include "ui/stacks/OverlaySystem.h"

namespace Zephrun {

DESCRIBE(EventsMenu, MenuPage, Refresh, PullDownRefresh, IsEmpty, m_eventBanner, m_eventsPanel, m_ticketsText)

void EventsMenu::OnCreate() {
    MenuPage::OnCreate();
    s_instance = this;
}

void EventsMenu::Show(const Value& parameters) {
    MenuPage::Show(parameters);
    m_refreshTime = EventsController::EventRefreshTime();
    Refresh();
    if (ServerDispatch::EnsureConnectionNotifyUser())
        EventsController::SetAskToEnableEventFinishNotification(false);
    EventsController::ClearNumNewEvents();
}

void EventsMenu::Hide() {
    MenuPage::Hide();
    OverlaySystem::Instance()->HidePage(OverlayPageIdentifier::banner);
}

void EventsMenu::OnFrame() {
    MenuPage::OnFrame();
    if (MenuSystem::Instance()->CurrentPage() != this) return;
    RefreshTitle();
    m_refreshTime -= Time::Delta();
    if (m_refreshTime > 0) return;
    m_refreshTime += EventsController::EventRefreshTime();
    EventsController::RefreshEvents(); // the banners follow the answer by themselves
}

// --- The list ---

std::vector<std::shared_ptr<Event>> EventsMenu::ListedEvents() {
    std::vector<std::shared_ptr<Event>> events = EventsController::GetVisibleEvents();
    std::erase_if(events,
                  [](const auto& event) { return event->Def().IsHiddenEvent() || event->HasFinished(); });
    return events;
}

void EventsMenu::Refresh() {
    if (!m_eventsPanel || !m_eventBanner) return;
    ClearDisplayItems();
    for (const std::shared_ptr<Event>& event : ListedEvents()) {
        Object& entry = m_eventBanner->Copy(m_eventsPanel.Get());
        entry.SetActive(true);
        auto* const banner = entry.GetInSubtree<EventBanner>(Object::Include::Inactive);
        m_generatedEventBannerList.push_back(banner);
        banner->Setup(event);
    }
    if (auto* const optimiser = m_eventsPanel->GetInAncestors<ScrollRectOptimiser>()) optimiser->SetDirty();
}

void EventsMenu::ClearDisplayItems() {
    for (const Ref<EventBanner>& banner : m_generatedEventBannerList)
        if (banner) Object::Destroy(banner->Owner().Parent());
    m_generatedEventBannerList.clear();
}

void EventsMenu::PullDownRefresh() { EventsController::RefreshEvents(); }

// --- The tickets ---

void EventsMenu::RefreshTitle() {
    const PlayerState* const profile = PlayerState::Instance();
    const TicketManager* const manager = TicketManager::Instance();
    const int32_t tickets = profile ? profile->Tickets : 0;
    const int32_t maxTickets = manager ? manager->MaxPlayerTickets() : 0;
    const bool isFull = tickets >= maxTickets;
    const int64_t seconds =
        isFull ? 0
               : std::max<int64_t>(
                     std::chrono::floor<std::chrono::seconds>(manager->GetTimeUntilNextTicket()).count(), 0);
    const std::array<int64_t, 3> shown{tickets, maxTickets, seconds};
    if (std::exchange(m_shownTickets, shown) == shown || !m_ticketsText) return;
    m_ticketsText->text = EventMenuTitle(tickets, maxTickets, seconds);
}

std::string EventsMenu::EventMenuTitle(int32_t tickets, int32_t maxTickets, int64_t secondsToNext) {
    using enum LanguageStringIdentifier;
    if (tickets >= maxTickets) return Format(PQLanguage::GetText(EVENT_TITLE_TICKETS_FULL), tickets);
    // Longer countdowns do not occur: a ticket takes minutes.
    const std::string minutes = ToText(secondsToNext / 60 % 60);
    const std::string seconds = Format("{0:D2}", secondsToNext % 60);
    if (tickets <= 0) return Format(PQLanguage::GetText(EVENT_TITLE_TICKETS_NONE), minutes, seconds);
    return Format(PQLanguage::GetText(EVENT_TITLE_TICKETS_AVAILABLE), tickets, minutes, seconds);
}

} // namespace Zephrun
