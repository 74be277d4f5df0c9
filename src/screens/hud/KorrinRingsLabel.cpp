/*
 * Fills a text with the localized daily-goal phrase and two numbers, today's collected rings and
 * the daily maximum, when the object is enabled or UpdateText is called; without a PowerUpManager,
 * the old text stays.
 */
#include "screens/hud/KorrinRingsLabel.h"

#include "content/placeables/PowerUpManager.h"
#include "platform/interface/Text.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLanguage.h"

namespace Zephrun {

DESCRIBE(KorrinRingsLabel, Component, UpdateText, m_Text)

void KorrinRingsLabel::UpdateText() {
    if (!m_Text) m_Text = Get<Text>();
    PowerUpManager* powerUps = PowerUpManager::Instance();
    if (!powerUps || !m_Text) return;
    m_Text->text = Format(PQLanguage::GetText(LanguageStringIdentifier::KORRIN_RING_DAILY_GOAL),
                          powerUps->KRRCollectedToday(), powerUps->m_krrMaxPerDay);
}

} // namespace Zephrun
