/*
 * Animates the loading label by advancing a dot counter on a timer and rebuilding the text.
 */
#include "shell/boot/LoadingDots.h"

#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLanguage.h"
#include "shell/text/PQLanguageStrings.h"

namespace Zephrun {

DESCRIBE(LoadingDots, Component)

void LoadingDots::OnStart() {
    m_label = Get<Text>();
    UpdateText();
}

void LoadingDots::OnFrame() {
    m_timeAccum += Time::Delta();
    if (m_timeAccum <= m_timeStep) return;
    // Time beyond the step is dropped, so slow frames lengthen a step.
    m_timeAccum = 0;
    m_currStep = m_currStep >= m_numSteps ? 0 : m_currStep + 1;
    UpdateText();
}

void LoadingDots::UpdateText() {
    // The text is fetched once; until the strings are loaded, the label stays untouched.
    if (!m_loaded && PQLanguage::Strings() && PQLanguageStrings::IsLoaded()) {
        m_loadingString = PQLanguage::GetText(LanguageStringIdentifier::LOADING);
        m_loaded = true;
    }
    if (m_loaded) m_label->text = m_loadingString + std::string(static_cast<std::size_t>(m_currStep), '.');
}

} // namespace Zephrun
