#pragma once

#include "core/Platform.h"

namespace platform {
class Image;
class Text;
} // namespace platform

namespace Zephrun {

class Event;

// The player's progress in a live event, as a bar. Each reward has an equal share of the bar, whatever its
// threshold, and a marker at its end.
class EventProgress : public Component {
    REFLECTED
public:
    void Refresh();
    int32_t NumEventProgressRewards() const;

    // The filled fraction of the bar.
    static float CalculateRewardProgressBarFill(const Event& event);

protected:
    void OnEnable() override;

private:
    void ManageRewardProgressMarkers(const std::shared_ptr<Event>& event);
    void CreateRewardMarkers(const std::shared_ptr<Event>& event);
    static void UpdateRewardMarkerContent(Object& marker, const Event& event, int32_t index);
    static void SetMarkerPosition(Object& marker, float threshold);

    // --- Set in the layout; each may be missing ---
    Ref<Image> m_progress;
    Ref<Text> m_labelText;
    Ref<Object> m_percentage;
    Ref<Text> m_percentageText;
    Ref<Object> m_completed;
    Ref<Object> m_inProgressCircle;
    Ref<Object> m_completedCircle;
    Ref<Object> m_dailyIcon;
    Ref<Object> m_progressIcon;
    Ref<Object> m_globalIcon;
    Ref<Object> m_dailyTargetText;
    Ref<Object> m_progressTargetText;
    Ref<Object> m_globalTargetText;
    Ref<Object> m_rewardProgressMarkerPrefab; // has the children "Complete Fill" and "In Progress Fill"
    Ref<Object> m_rewardProgressMarkerParent; // spans the bar

    std::vector<Ref<Object>> m_rewardProgressMarkers;
    std::shared_ptr<Event> m_lastEventProcessed; // whose markers are on the bar
};

// Tells the marker's texts which reward they stand for.
class EventRewardProgressMarker : public Component {
    REFLECTED
public:
    int32_t RewardIndex() const { return m_rewardIndex; } // from 1
    void SetRewardIndex(int32_t index) { m_rewardIndex = index; }

private:
    int32_t m_rewardIndex = 0;
};

} // namespace Zephrun
