#include "screens/events/EventInfoThemeUpdater.h"

#include "platform/interface/Image.h"
#include "platform/interface/Text.h"
#include "screens/events/EventThemeController.h"
#include "ui/effects/Gradient.h"
#include "ui/widgets/OptionalParts.h"

namespace Zephrun {

DESCRIBE(EventInfoThemeUpdater, Component, m_eventRewardsContainer, m_eventProgressArrowContainer,
         m_eventProgressComplete, m_header_specialBackgroundImage, m_header_backgroundGradient,
         m_header_specialBackgroundGradient, m_page_backgroundGradient, m_header_prizeContainer,
         m_header_specialImage, m_header_titleText, m_header_percentCompleteText, m_header_rewardText,
         m_header_customPrefabContainerObject)
DESCRIBE(EventInfoProgressThemeUpdater, Component, m_complete_innerCircle, m_complete_outerCircle,
         m_inProgress_innerCircle, m_complete_numberText, m_inProgress_numberText)
DESCRIBE(EventInfoRewardThemeUpdate, Component, m_bannerGradient, m_bannerProgressMarker, m_bannerInnerCircle,
         m_bannerCompleteOuterCircle, m_bannerCompleteInnerCircle, m_bannerInset, m_bannerProgressAmountText,
         m_bannerPercentRewardText, m_bannerRewardNumberText, m_bannerRewardNameText,
         m_bannerCompleteRewardNumberText, m_bannerCompleteRewardText)

namespace {

template <class Updater>
void UpdateChildren(const Ref<Object>& container, const EventStateThemeSetting& settings) {
    if (!container) return;
    for (const std::unique_ptr<Object>& child : container->Children())
        if (auto* updater = child->template Get<Updater>()) updater->SetContent(&settings);
}

} // namespace

void EventInfoThemeUpdater::ApplyTheme(const EventStateThemeSetting* settings) {
    if (!settings) return;
    UpdateHeaderContent(*settings);
    UpdateProgressArrowContent(*settings);
    UpdateRewardListContent(*settings);
    UpdatePageContent(*settings);
}

void EventInfoThemeUpdater::UpdateHeaderContent(const EventStateThemeSetting& settings) {
    UpdateHeaderObject(settings);
    if (m_header_specialBackgroundImage) {
        m_header_specialBackgroundImage->Owner().SetActive(settings.m_page_backgroundImageActive);
        if (settings.m_page_backgroundImage)
            m_header_specialBackgroundImage->sprite = settings.m_page_backgroundImage;
    }
    SetPartColours(m_header_backgroundGradient, settings.m_page_header_StartColour,
                   settings.m_page_header_EndColour);
    SetPartColours(m_header_specialBackgroundGradient, settings.m_page_header_StartColour,
                   settings.m_page_header_EndColour);

    const bool showsImage = settings.m_page_specialImageActive && settings.m_banner_specialImage;
    if (m_header_specialImage) {
        if (showsImage) {
            const float scale = settings.m_page_specialImageScale;
            m_header_specialImage->sprite = settings.m_banner_specialImage;
            m_header_specialImage->Owner().SetLocalScale({scale, scale, 1});
        }
        m_header_specialImage->Owner().SetActive(showsImage);
    }
    if (m_header_prizeContainer)
        m_header_prizeContainer->SetActive(!showsImage && settings.m_page_prizeImageActive);

    SetPartColour(m_header_titleText, settings.m_banner_textColour);
    SetPartColour(m_header_percentCompleteText, settings.m_banner_textColour);
    SetPartColour(m_header_rewardText, settings.m_banner_textColour);
}

void EventInfoThemeUpdater::UpdateHeaderObject(const EventStateThemeSetting& settings) {
    const Ref<Object> wanted =
        settings.m_page_backgroundPrefabActive ? settings.m_page_backgroundPrefab : nullptr;
    if (m_lastPrefabInstanced == wanted) return;
    Object::Destroy(m_header_instancedPrefab.Get());
    m_header_instancedPrefab = nullptr;
    m_lastPrefabInstanced = wanted;
    if (!wanted) return;
    m_header_instancedPrefab = &wanted->Copy(m_header_customPrefabContainerObject.Get());
    m_header_instancedPrefab->SetActive(true);
}

void EventInfoThemeUpdater::UpdateProgressArrowContent(const EventStateThemeSetting& settings) {
    UpdateChildren<EventInfoProgressThemeUpdater>(m_eventProgressArrowContainer, settings);
    auto* complete =
        m_eventProgressComplete ? m_eventProgressComplete->Get<EventInfoProgressThemeUpdater>() : nullptr;
    if (complete) complete->SetContent(&settings);
}

void EventInfoThemeUpdater::UpdateRewardListContent(const EventStateThemeSetting& settings) {
    UpdateChildren<EventInfoRewardThemeUpdate>(m_eventRewardsContainer, settings);
}

void EventInfoThemeUpdater::UpdatePageContent(const EventStateThemeSetting& settings) {
    SetPartColours(m_page_backgroundGradient, settings.m_page_background_startColour,
                   settings.m_page_background_endColour);
}

void EventInfoProgressThemeUpdater::SetContent(const EventStateThemeSetting* activeThemeSettings) {
    if (!activeThemeSettings) return;
    const EventStateThemeSetting& settings = *activeThemeSettings;
    SetPartColour(m_complete_numberText, settings.m_page_progressMarkerComplete_TextColour);
    SetPartColours(m_complete_innerCircle, settings.m_page_progressMarkerComplete_StartColour,
                   settings.m_page_progressMarkerComplete_EndColour);
    SetPartColours(m_complete_outerCircle, settings.m_page_progressMarkerOutline_StartColour,
                   settings.m_page_progressMarkerOutline_EndColour);
    SetPartColour(m_inProgress_numberText, settings.m_banner_textSecondaryColour);
    SetPartColours(m_inProgress_innerCircle, settings.m_page_progressMarker_StartColour,
                   settings.m_page_progressMarker_EndColour);
}

void EventInfoRewardThemeUpdate::SetContent(const EventStateThemeSetting* activeThemeSettings) {
    if (!activeThemeSettings) return;
    const EventStateThemeSetting& settings = *activeThemeSettings;
    SetPartColours(m_bannerGradient, settings.m_banner_startColour, settings.m_banner_endColour);
    if (m_bannerInset) m_bannerInset->color = settings.m_banner_insetColour;
    SetPartColour(m_bannerPercentRewardText, settings.m_banner_textColour);
    if (m_bannerPercentRewardText) m_bannerPercentRewardText->outline = settings.m_banner_textEffectColour;
    SetPartColour(m_bannerProgressAmountText, settings.m_banner_textSecondaryColour);
    SetPartColour(m_bannerRewardNumberText, settings.m_banner_textSecondaryColour);
    SetPartColour(m_bannerRewardNameText, settings.m_banner_textTertiaryColour);
    SetPartColours(m_bannerInnerCircle, settings.m_page_progressMarker_StartColour,
                   settings.m_page_progressMarker_EndColour);
    SetPartColours(m_bannerProgressMarker, settings.m_page_progressMarkerOutline_StartColour,
                   settings.m_page_progressMarkerOutline_EndColour);
    SetPartColour(m_bannerCompleteRewardNumberText, settings.m_page_progressMarkerComplete_TextColour);
    SetPartColour(m_bannerCompleteRewardText, settings.m_banner_textSecondaryColour);
    SetPartColours(m_bannerCompleteOuterCircle, settings.m_page_progressMarkerOutline_StartColour,
                   settings.m_page_progressMarkerOutline_EndColour);
    SetPartColours(m_bannerCompleteInnerCircle, settings.m_page_progressMarkerComplete_StartColour,
                   settings.m_page_progressMarkerComplete_EndColour);
}

} // namespace Zephrun
