#include "store/events/EventsController.h"
#include "core/paths/ResourceUtils.h"
#include "platform/drawing/pictures/Picture.h"
#include "screens/events/EventsMenu.h"
#include "server/ServerDispatchEvents.h"
#include "shell/text/PQLanguage.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/MenuSystem.h"

// What the pages show of the live events.
namespace Zephrun {
namespace {

using HourSpan = std::chrono::duration<float, std::ratio<3600>>;

bool IsActive(const Event& event) { return event.HasStarted() && !event.HasFinished(); }

// Whether `candidate` takes the place in the list from `current`.
bool TakesSlot(const Event& current, const Event& candidate) {
    const bool isCurrentEntered = EventsController::HasEnteredEvent(current.EventId());
    const bool isCandidateEntered = EventsController::HasEnteredEvent(candidate.EventId());
    if (IsActive(current) && isCurrentEntered) return false;
    if (IsActive(candidate) && isCandidateEntered) return true;
    if (IsActive(current) && !IsActive(candidate)) return false;
    if (isCurrentEntered && !isCandidateEntered) return false;
    return current.HasFinished() || !candidate.HasFinished();
}

} // namespace

EventsController::EventList EventsController::GetVisibleEvents() {
    if (IsNull()) return {};
    return Instance()->m_useDisplaySlotsFromServer ? Instance()->VisibleEventsBySlot()
                                                   : Instance()->VisibleEventsByKind();
}

EventsController::EventList EventsController::VisibleEventsBySlot() const {
    EventList slots(32);
    for (const std::shared_ptr<Event>& event : m_events) {
        const int32_t slot = event->Def().DisplaySlot();
        if (slot < 0 || slot >= std::ssize(slots)) continue;
        if (!slots[slot] || TakesSlot(*slots[slot], *event)) slots[slot] = event;
    }
    std::erase(slots, nullptr);
    return slots;
}

EventsController::EventList EventsController::VisibleEventsByKind() const {
    const float shortEvent = m_miniProgressEventThresholdInHours;
    EventList visible{FindVisibleEventbyType(Classification::Daily, 0, 0, 0),
                      FindVisibleEventbyType(Classification::Progress, 0, shortEvent,
                                             m_miniProgressEventDisplayFinishedTimeInHours),
                      FindVisibleEventbyType(Classification::Progress, shortEvent, 0,
                                             m_maxiProgressEventDisplayFinishedTimeInHours),
                      FindVisibleEventbyType(Classification::Ranking, 0, 0, 0),
                      FindVisibleEventbyType(Classification::Global, 0, 0, 0)};
    std::erase(visible, nullptr);
    return visible;
}

std::shared_ptr<Event> EventsController::FindVisibleEventbyType(Classification classification,
                                                                float minDuration, float maxDuration,
                                                                float showExpireTime) const {
    std::shared_ptr<Event> choice;
    for (const std::shared_ptr<Event>& event : m_events) {
        const float duration = HourSpan(event->Duration()).count();
        const bool hasLength = maxDuration > 0 ? duration < maxDuration : duration >= minDuration;
        if (event->EventClassification() != classification || !hasLength) continue;
        if (event->HasExpired()) {
            if (!choice && -HourSpan(event->TimeRemaining()).count() < showExpireTime) choice = event;
        } else if (!choice || event->HasStarted()) {
            choice = event;
        }
    }
    return choice;
}

std::shared_ptr<Event> EventsController::GetEventForLandingScreenEventButton() {
    const EventList visible = GetVisibleEvents();
    std::shared_ptr<Event> next;
    for (const std::shared_ptr<Event>& event : visible) {
        if (!event->HasExpired() && (!next || event->TimeRemaining() < next->TimeRemaining())) next = event;
    }
    return next || visible.empty() ? next : visible.front();
}

EventsController::EventList EventsController::GetEventListWithInterstitial() {
    EventList events = GetVisibleEvents();
    std::erase_if(events, [](const auto& event) { return !event->Def().ShowInterstitial(); });
    return events;
}

std::shared_ptr<Event> EventsController::GetEventWithInterstitial() {
    const EventList events = GetEventListWithInterstitial();
    return events.empty() ? nullptr : events.front();
}

std::shared_ptr<Event> EventsController::GetEventWithInterstitialById(std::string_view contentId) {
    const EventList visible = GetVisibleEvents();
    const auto found = std::ranges::find_if(
        visible, [contentId](const auto& event) { return event->Def().ContentId() == contentId; });
    return found == visible.end() ? nullptr : *found;
}

std::string EventsController::GetEventRankString(int32_t rank) {
    if (IsNull() || Instance()->m_rankDisplayData.empty()) return {};
    const auto& data = Instance()->m_rankDisplayData;
    const RankDisplayData& display = data[std::clamp<int64_t>(rank, 0, std::ssize(data) - 1)];
    return Format("{0} {1}", PQLanguage::GetText(display.m_stringId), display.m_level);
}

std::shared_ptr<Picture> EventsController::RankSprite(int32_t rank) {
    const bool isKnown = NotNull() && rank >= 0 && rank < std::ssize(Instance()->m_rankDisplayData);
    return isKnown ? Instance()->m_rankDisplayData[rank].m_sprite : nullptr;
}

void EventsController::LoadEventBannerImage(Event& event) const {
    const std::string& name = event.Def().BannerImage();
    const auto banner = std::ranges::find_if(m_bannerSprites, [&](const std::shared_ptr<Picture>& picture) {
        return ResourceUtils::GetResourceLeafName(picture->Name()) == name;
    });
    if (!name.empty() && banner != m_bannerSprites.end()) event.SetBannerImage(*banner);
    if (event.EventClassification() != Classification::Ranking) return;
    const int32_t rank = event.RankAtStart() >= 0 ? event.RankAtStart() : ServerDispatchEvents::PlayerRank();
    if (rank >= 0) event.SetRankImage(RankSprite(std::min(rank, MaxRankIcons - 1)));
}

void EventsController::RefreshEventBanners() {
    if (MenuSystem::Instance()->CurrentPageID() != MenuPageIdentifier::events) return;
    if (EventsMenu* page = EventsMenu::Instance()) page->Refresh();
}

} // namespace Zephrun
