#include "screens/events/EventPrizebox.h"

#include "platform/drawing/pictures/Picture.h"
#include "platform/interface/Text.h"
#include "profile/prizes/PrizeManager.h"
#include "screens/events/EventInfo.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLanguage.h"
#include "shell/text/PQLocalisedString.h"
#include "store/events/EventsController.h"
#include "ui/widgets/OptionalParts.h"

namespace Zephrun {

DESCRIBE(EventPrizebox, Component, Setup, Prize, SetPrize, m_locked, m_unlocked, m_boxTag, m_prizeImage,
         m_prizeText, m_percentage, m_progress, m_inProgressNumber, m_completedNumber, m_rewardNumber,
         m_unknownPrize, m_prizeIdx)

std::shared_ptr<Event> EventPrizebox::ShownEvent() {
    if (EventInfo::Instance() && EventInfo::Event()) return EventInfo::Event();
    if (std::shared_ptr<Event> ended = EventsController::EventRunEnded()) return ended;
    return EventsController::LastActiveEvent();
}

void EventPrizebox::OnStart() {
    Component::OnStart();
    Setup();
}

void EventPrizebox::OnEnable() {
    Component::OnEnable();
    m_refreshed = false;
    Setup();
}

// A label that Setup() shows for the first time starts after it, and then shows its text without the numbers.
void EventPrizebox::OnFrame() {
    if (!std::exchange(m_refreshed, true)) Setup();
}

void EventPrizebox::SetPrize(int32_t prizeidx) {
    m_prizeIdx = prizeidx;
    Setup();
}

void EventPrizebox::Setup() {
    const std::shared_ptr<Event> event = ShownEvent();
    const int32_t last = event ? event->GetNumProgressRewards() - 1 : -1;
    const int32_t index = m_prizeIdx < 0 ? last : m_prizeIdx;
    const EventReward* const reward = event ? event->GetProgressReward(index) : nullptr;
    Owner().SetActive(reward != nullptr);
    if (!reward) return;

    const bool isAwarded = event->IsProgressRewardAwarded(index);
    ShowPart(m_locked, !isAwarded);
    ShowPart(m_unlocked, isAwarded);
    const int64_t target = event->Target();
    const int64_t percentage = target > 0 ? int64_t{reward->Threshold()} * 100 / target : 0;
    if (m_percentage) m_percentage->FormatString(percentage);
    if (m_progress) m_progress->FormatString(event->Progress(), reward->Threshold());

    std::string productId;
    int32_t quantity = 0;
    reward->GetTopPrize(productId, quantity);
    ShowPrize(productId, quantity);
    for (const Ref<Text>& number : {m_inProgressNumber, m_completedNumber, m_rewardNumber})
        if (number) number->text = ToText(m_prizeIdx + 1);
}

void EventPrizebox::ShowPrize(const std::string& productId, int32_t quantity) {
    const std::shared_ptr<Picture> picture = PrizeManager::FindPicture(productId);
    m_prizeImage.Set(picture ? picture : m_unknownPrize);
    m_prizeText.Set(PrizeManager::FindName(productId));
    ShowPart(m_boxTag, quantity > 1);
    Text* const tag = m_boxTag && quantity > 1 ? m_boxTag->GetInSubtree<Text>() : nullptr;
    if (tag)
        tag->text = Format(PQLanguage::GetText(LanguageStringIdentifier::LABEL_PRIZE_MULTIPLIER), quantity);
}

} // namespace Zephrun
