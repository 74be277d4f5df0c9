#pragma once

#include "core/systems/MonoSingleton.h"
#include "platform/drawing/Color.h"

namespace platform {
class Picture;
}

namespace Zephrun {

// The look of an event's banner and of its page in one state.
struct EventStateThemeSetting {
    REFLECTED_RECORD

    bool m_banner_prizeImageActive = true;
    bool m_banner_typeImageActive = true;
    bool m_banner_specialImageActive = true;
    std::shared_ptr<platform::Picture> m_banner_specialImage; // null: the event's own picture
    Color m_banner_background_StartColour{0, 0, 0};
    Color m_banner_background_EndColour{0, 0, 0};
    Color m_banner_typeColour;
    Color m_banner_startColour{0, 0, 1};
    Color m_banner_endColour{0, 0, 1};
    Color m_banner_insetColour{0, 1, 1};
    Color m_banner_textColour;
    Color m_banner_textEffectColour{0, 0, 0}; // the outline of the title
    Color m_banner_textSecondaryColour;
    Color m_banner_textTertiaryColour{0, 1, 0};

    bool m_page_prizeImageActive = true;
    bool m_page_specialImageActive = true;
    bool m_page_backgroundImageActive = true;
    bool m_page_backgroundPrefabActive = true;
    Ref<Object> m_page_backgroundPrefab; // is copied into the page's header
    std::shared_ptr<platform::Picture> m_page_backgroundImage;
    float m_page_specialImageScale = 1;
    Color m_page_background_startColour{0, 0, 1};
    Color m_page_background_endColour{0, 0, 1};
    Color m_page_header_StartColour{0, 0, 1};
    Color m_page_header_EndColour{0, 0, 1};
    Color m_page_progressMarkerComplete_TextColour{0, 0, 1};
    Color m_page_progressMarker_StartColour{0, 0, 1};
    Color m_page_progressMarker_EndColour{0, 0, 1};
    Color m_page_progressMarkerComplete_StartColour{0, 0, 1};
    Color m_page_progressMarkerComplete_EndColour{0, 0, 1};
    Color m_page_progressMarkerOutline_StartColour{0, 0, 1};
    Color m_page_progressMarkerOutline_EndColour{0, 0, 1};
};

// The settings for one state.
struct EventThemeContainer {
    REFLECTED_RECORD
    std::string m_name = "EventTheme"; // the state
    EventStateThemeSetting m_visualSettings;
};

struct EventTheme {
    REFLECTED_RECORD
    std::string m_name = "EventTheme"; // only a label
    std::string m_themeId = "default";
    std::vector<EventThemeContainer> m_themeSettings;
};

// Holds the themes of the live events. The server names an event's theme in the event's parameter "theme".
class EventThemeController : public MonoSingleton<EventThemeController> {
    REFLECTED
public:
    // The state in which the event's own page looks for its settings.
    static constexpr std::string_view m_eventInfoMenuStateId = "info";

    // Returns the theme's settings for a state, else those of the default theme, else null.
    const EventStateThemeSetting* GetThemeSettings(std::string_view themeState,
                                                   std::string_view themeId) const;

private:
    const EventStateThemeSetting* SearchForThemeSettings(std::string_view themeState,
                                                         std::string_view themeId) const;

    std::vector<EventTheme> m_eventThemes;
    std::string m_defaultThemeId = "default";
};

} // namespace Zephrun
