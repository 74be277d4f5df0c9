#include "screens/ladder/ProgressLadderTextStyle.h"

#include "platform/interface/Text.h"
#include "platform/interface/effects/ShadowEffect.h"
#include "profile/ladder/ProgressLadderManager.h"

namespace Zephrun {

DESCRIBE_RECORD(FontSettings, name, state, allowBorder, forcedBlack)
DESCRIBE(ProgressLadderTextStyle, Component, m_text, m_shadow, fontSettingsList)

// A level is coloured before it is first shown, and so before OnStart().
void ProgressLadderTextStyle::FindParts() {
    if (!m_shadow) m_shadow = Get<ShadowEffect>();
    if (m_outline.A == 0) {
        if (!m_text) m_text = Get<Text>();
        if (m_text) m_outline = m_text->outline;
    }
}

const FontSettings* ProgressLadderTextStyle::GetFontSettingsForState(ProgressLadderElementState state) const {
    const auto found = std::ranges::find(fontSettingsList, state, &FontSettings::state);
    return found != fontSettingsList.end() ? &*found : nullptr;
}

void ProgressLadderTextStyle::UpdateFontSettings(ProgressLadderElementState state) {
    FindParts();
    const FontSettings* settings = GetFontSettingsForState(state);
    if (!settings) return;
    if (m_text && settings->forcedBlack) {
        m_text->color = Color::Rgb(0);
    } else if (const auto* colours = ProgressLadderManager::GetMasterColours(); m_text && colours) {
        for (const auto& element : colours->GeDefaultTextColours()) {
            if (element.state != state) continue;
            m_text->color = element.colours.m_TextColour;
            break;
        }
    }
    if (m_text) m_text->outline = settings->allowBorder ? m_outline : m_outline.WithAlpha(0);
    if (m_shadow) m_shadow->SetEnabled(settings->allowBorder);
}

} // namespace Zephrun
