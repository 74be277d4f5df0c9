#pragma once

#include "core/Platform.h"

namespace platform {
class Image;
class Text;
} // namespace platform

namespace Zephrun {

class Gradient;
struct EventStateThemeSetting;

// Applies an event's theme to the event's page.
class EventInfoThemeUpdater : public Component {
    REFLECTED
public:
    // Null keeps the current theme.
    void ApplyTheme(const EventStateThemeSetting* settings);

private:
    void UpdateHeaderContent(const EventStateThemeSetting& settings);
    void UpdateHeaderObject(const EventStateThemeSetting& settings);
    void UpdateProgressArrowContent(const EventStateThemeSetting& settings);
    void UpdateRewardListContent(const EventStateThemeSetting& settings);
    void UpdatePageContent(const EventStateThemeSetting& settings);

    Ref<Object> m_eventRewardsContainer;       // each child has an EventInfoRewardThemeUpdate
    Ref<Object> m_eventProgressArrowContainer; // each child has an EventInfoProgressThemeUpdater
    Ref<Object> m_eventProgressComplete;       // this too
    Ref<Image> m_header_specialBackgroundImage;
    Ref<Gradient> m_header_backgroundGradient;
    Ref<Gradient> m_header_specialBackgroundGradient;
    Ref<Gradient> m_page_backgroundGradient;
    Ref<Object> m_header_prizeContainer;
    Ref<Image> m_header_specialImage;
    Ref<Text> m_header_titleText;
    Ref<Text> m_header_percentCompleteText;
    Ref<Text> m_header_rewardText;
    Ref<Object> m_header_customPrefabContainerObject;

    Ref<Object> m_header_instancedPrefab;
    Ref<Object> m_lastPrefabInstanced; // the template of the object above
};

// Applies an event's theme to one marker on the progress bar of the event's page. Every element is optional.
class EventInfoProgressThemeUpdater : public Component {
    REFLECTED
public:
    void SetContent(const EventStateThemeSetting* activeThemeSettings);

private:
    Ref<Gradient> m_complete_innerCircle;
    Ref<Gradient> m_complete_outerCircle;
    Ref<Gradient> m_inProgress_innerCircle;
    Ref<Text> m_complete_numberText;
    Ref<Text> m_inProgress_numberText;
};

// Applies an event's theme to one reward on the event's page. Every element is optional.
class EventInfoRewardThemeUpdate : public Component {
    REFLECTED
public:
    void SetContent(const EventStateThemeSetting* activeThemeSettings);

private:
    Ref<Gradient> m_bannerGradient;
    Ref<Gradient> m_bannerProgressMarker;
    Ref<Gradient> m_bannerInnerCircle;
    Ref<Gradient> m_bannerCompleteOuterCircle;
    Ref<Gradient> m_bannerCompleteInnerCircle;
    Ref<Image> m_bannerInset;
    Ref<Text> m_bannerProgressAmountText;
    Ref<Text> m_bannerPercentRewardText; // its outline follows the theme too
    Ref<Text> m_bannerRewardNumberText;
    Ref<Text> m_bannerRewardNameText;
    Ref<Text> m_bannerCompleteRewardNumberText;
    Ref<Text> m_bannerCompleteRewardText;
};

} // namespace Zephrun
