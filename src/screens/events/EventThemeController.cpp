#include "screens/events/EventThemeController.h"

#include "platform/drawing/pictures/Picture.h"

namespace Zephrun {

DESCRIBE_RECORD(EventStateThemeSetting, m_banner_prizeImageActive, m_banner_typeImageActive,
                m_banner_specialImageActive, m_banner_specialImage, m_banner_background_StartColour,
                m_banner_background_EndColour, m_banner_typeColour, m_banner_startColour, m_banner_endColour,
                m_banner_insetColour, m_banner_textColour, m_banner_textEffectColour,
                m_banner_textSecondaryColour, m_banner_textTertiaryColour, m_page_prizeImageActive,
                m_page_specialImageActive, m_page_backgroundImageActive, m_page_backgroundPrefabActive,
                m_page_backgroundPrefab, m_page_backgroundImage, m_page_specialImageScale,
                m_page_background_startColour, m_page_background_endColour, m_page_header_StartColour,
                m_page_header_EndColour, m_page_progressMarkerComplete_TextColour,
                m_page_progressMarker_StartColour, m_page_progressMarker_EndColour,
                m_page_progressMarkerComplete_StartColour, m_page_progressMarkerComplete_EndColour,
                m_page_progressMarkerOutline_StartColour, m_page_progressMarkerOutline_EndColour)
DESCRIBE_RECORD(EventThemeContainer, m_name, m_visualSettings)
DESCRIBE_RECORD(EventTheme, m_name, m_themeId, m_themeSettings)
DESCRIBE(EventThemeController, MonoSingleton<EventThemeController>, m_eventThemes, m_defaultThemeId)

const EventStateThemeSetting* EventThemeController::GetThemeSettings(std::string_view themeState,
                                                                     std::string_view themeId) const {
    const EventStateThemeSetting* settings = SearchForThemeSettings(themeState, themeId);
    return settings ? settings : SearchForThemeSettings(themeState, m_defaultThemeId);
}

const EventStateThemeSetting* EventThemeController::SearchForThemeSettings(std::string_view themeState,
                                                                           std::string_view themeId) const {
    // Several themes may share an id. The later ones then supply the states that the earlier ones lack.
    for (const EventTheme& theme : m_eventThemes) {
        if (theme.m_themeId != themeId) continue;
        for (const EventThemeContainer& state : theme.m_themeSettings)
            if (state.m_name == themeState) return &state.m_visualSettings;
    }
    return nullptr;
}

} // namespace Zephrun
