#include "screens/events/EventProgress.h"

#include "platform/interface/Image.h"
#include "platform/interface/Rectangle.h"
#include "platform/interface/Text.h"
#include "screens/events/EventInfo.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLanguage.h"
#include "ui/widgets/OptionalParts.h"

namespace Zephrun {

DESCRIBE(EventProgress, Component, Refresh, NumEventProgressRewards, m_progress, m_labelText, m_percentage,
         m_percentageText, m_completed, m_inProgressCircle, m_completedCircle, m_dailyIcon, m_progressIcon,
         m_globalIcon, m_dailyTargetText, m_progressTargetText, m_globalTargetText,
         m_rewardProgressMarkerPrefab, m_rewardProgressMarkerParent)
DESCRIBE(EventRewardProgressMarker, Component, RewardIndex, SetRewardIndex, m_rewardIndex)

namespace {

float ShareEnd(int32_t index, int32_t count) {
    return static_cast<float>(std::min(index + 1, count)) / static_cast<float>(count);
}

} // namespace

void EventProgress::OnEnable() {
    Component::OnEnable();
    Refresh();
}

int32_t EventProgress::NumEventProgressRewards() const {
    const std::shared_ptr<Event> event = EventInfo::ShownEvent();
    return event ? event->GetNumProgressRewards() : 0;
}

void EventProgress::Refresh() {
    const std::shared_ptr<Event> event = EventInfo::ShownEvent();
    if (!event) return;
    if (m_progress) m_progress->fillAmount = CalculateRewardProgressBarFill(*event);
    ManageRewardProgressMarkers(event);
    SetPartText(m_labelText, event->Info());

    const float percentage = event->PercentageComplete();
    const bool isComplete = percentage >= 100;
    ShowPart(m_completed, isComplete);
    ShowPart(m_completedCircle, isComplete);
    ShowPart(m_percentage, !isComplete);
    ShowPart(m_inProgressCircle, !isComplete);
    if (!isComplete && m_percentageText) {
        m_percentageText->text =
            Format(PQLanguage::GetText(LanguageStringIdentifier::LABEL_PROGRESS_PERCENTAGE),
                   static_cast<int32_t>(percentage));
    }

    using enum Event::Classification;
    const Event::Classification kind = event->EventClassification();
    ShowPart(m_dailyIcon, kind == Daily);
    ShowPart(m_dailyTargetText, kind == Daily);
    ShowPart(m_progressIcon, kind == Progress);
    ShowPart(m_progressTargetText, kind == Progress);
    ShowPart(m_globalIcon, kind == Global);
    ShowPart(m_globalTargetText, kind == Global);
}

float EventProgress::CalculateRewardProgressBarFill(const Event& event) {
    const int32_t count = event.GetNumProgressRewards();
    if (event.Target() <= 0) return 0;
    const auto target = static_cast<float>(event.Target());
    const float progress = event.PercentageComplete() / 100;
    float previous = 0;
    for (int32_t i = 0; i < count; ++i) {
        const float threshold = static_cast<float>(event.GetProgressReward(i)->Threshold()) / target;
        if (progress > threshold) {
            previous = threshold;
            continue;
        }
        const float length = threshold - previous; // 0 if two rewards have the same threshold
        const float share = length > 0 ? std::clamp((progress - previous) / length, 0.0f, 1.0f) : 1.0f;
        return std::lerp(static_cast<float>(i) / static_cast<float>(count), ShareEnd(i, count), share);
    }
    return 0;
}

// --- The markers ---

void EventProgress::ManageRewardProgressMarkers(const std::shared_ptr<Event>& event) {
    CreateRewardMarkers(event);
    for (std::size_t i = 0; i < m_rewardProgressMarkers.size(); ++i) {
        if (Object* const marker = m_rewardProgressMarkers[i].Get())
            UpdateRewardMarkerContent(*marker, *event, static_cast<int32_t>(i));
    }
}

void EventProgress::CreateRewardMarkers(const std::shared_ptr<Event>& event) {
    if (std::exchange(m_lastEventProcessed, event) == event) return;
    for (const Ref<Object>& marker : m_rewardProgressMarkers) Object::Destroy(marker.Get());
    m_rewardProgressMarkers.clear();
    if (!m_rewardProgressMarkerPrefab || !m_rewardProgressMarkerParent) return;
    for (int32_t i = 0; i < event->GetNumProgressRewards(); ++i) {
        Object& marker = m_rewardProgressMarkerPrefab->Copy(m_rewardProgressMarkerParent.Get());
        if (auto* const number = marker.Get<EventRewardProgressMarker>()) number->SetRewardIndex(i + 1);
        m_rewardProgressMarkers.emplace_back(&marker);
    }
}

void EventProgress::UpdateRewardMarkerContent(Object& marker, const Event& event, int32_t index) {
    // The server may have removed rewards.
    const bool exists = event.GetProgressReward(index) != nullptr;
    marker.SetActive(exists);
    if (!exists) return;
    SetMarkerPosition(marker, ShareEnd(index, event.GetNumProgressRewards()));
    const bool isAwarded = event.IsProgressRewardAwarded(index);
    ShowPart(marker.FindChild("Complete Fill"), isAwarded);
    ShowPart(marker.FindChild("In Progress Fill"), !isAwarded);
}

void EventProgress::SetMarkerPosition(Object& marker, float threshold) {
    if (auto* const area = marker.Get<Rectangle>())
        area->SetAnchors({threshold, area->AnchorMin().y}, {threshold, area->AnchorMax().y});
}

} // namespace Zephrun
