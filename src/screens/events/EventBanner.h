#pragma once

#include "core/Platform.h"
#include "platform/maths/Curve.h"

namespace platform {
class Image;
class Text;
} // namespace platform

namespace Zephrun {

class Event;
struct EventStateThemeSetting;

// One live event in the list of the page "events".
class EventBanner : public Component {
    REFLECTED
public:
    enum class EventBannerState : int32_t {
        None = 0,
        NotEligible = 1, // the player's level is too low
        Active = 2,
        Finished = 3,
        NotStarted = 4,
        FinishingSoon = 5,
        CalculatingRewards = 6 // over, but the server has not closed the event yet
    };

    // Selects a state of the event's theme. Without an entry, a state looks like "active".
    struct StateToThemeMapping {
        REFLECTED_RECORD
        std::string m_name = "default"; // only a label
        EventBannerState m_eventState{};
        std::string m_themeState = "active";
    };

    // Hides the banner if there is no event.
    void Setup(std::shared_ptr<Event> theEvent);
    void ShowEventInfo();

protected:
    void OnEnable() override;
    void OnFrame() override;

private:
    void Refresh();
    // Updates what can change while the banner is visible. The texts and numbers change once a second.
    void RefreshNumbers();
    void DoIcons() const;
    void DoTitle() const;
    void DoTime() const;
    void DoRanking();
    void DoProgress();
    void DoRightBar() const;

    EventBannerState CalculateState() const;
    void UpdateContent(EventBannerState state);
    void UpdateBannerFromTheme(EventBannerState state);
    std::string_view ConvertEventStateToThemeState(EventBannerState state) const;
    void ApplyThemeSettings(const EventStateThemeSetting& settings);
    void SetLeftTimeAlpha(float alpha);

    Ref<Image> m_eventSpecialImage;
    Ref<Image> m_prizeImage;
    Ref<Image> m_bannerBackgroundImage;
    Ref<Image> m_bannerImage;
    Ref<Image> m_insertImage;
    Ref<Image> m_rankingPanel;
    Ref<Image> m_fill; // of the progress bar
    Ref<Image> m_dailyIcon;
    Ref<Image> m_globalIcon;
    Ref<Image> m_progressIcon;
    Ref<Image> m_rankingIcon;
    Ref<Text> m_titleText;
    Ref<Text> m_eventLabelText; // the objective
    Ref<Text> m_timeLeftLabelText;
    Ref<Text> m_timeStartLabelText;
    Ref<Text> m_rankText;
    Ref<Text> m_totalText;
    Ref<Text> m_boxTagText;
    Ref<Text> m_prizeTextLabel;
    Ref<Object> m_boxTag;
    Ref<Object> m_timeLeftLabel;
    Ref<Object> m_timeStartLabel;
    Ref<Object> m_progress;
    Ref<Text> m_progressLabel;
    Ref<Text> m_rankingProgressLabel;
    Ref<Object> m_ranking;
    Ref<Object> m_runButton;
    Ref<Object> m_infoButton;
    Ref<Object> m_calculatingRibbon;
    Ref<Object> m_comingSoonRibbon;
    Ref<Object> m_finishedRibbon;
    Ref<Object> m_lockedUntilLevelRibbon;
    Ref<Object> m_EventIconParant;
    Ref<Object> m_prizeInfoParant;
    Curve m_finishingSoonCurve; // the alpha of the countdown, over one second
    std::vector<StateToThemeMapping> m_eventStateToThemeMapping;

    std::shared_ptr<Event> m_myEvent;
    float m_flashTime = 0; // from 0 to 1
    EventBannerState m_previousState{};
    int64_t m_shownSeconds = -1;
    std::pair<int32_t, int32_t> m_shownRanking{-1, -1};
    int32_t m_shownPercentage = -1;
};

// Names the level that an event requires, in the text on its object.
class EventLevelLockedInfo : public Component {
    REFLECTED
public:
    void UpdateRequiredLevel(int32_t requiredLevel);
};

} // namespace Zephrun
