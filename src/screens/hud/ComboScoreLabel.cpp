/*
 * Copies Score into the text whenever the object is enabled, so Score must be set before the
 * object is activated.
 */
#include "screens/hud/ComboScoreLabel.h"

#include "platform/interface/Text.h"
#include "platform/objects/Object.h"

namespace Zephrun {

DESCRIBE(ComboScoreLabel, Component, Deactivate, Score)

void ComboScoreLabel::OnCreate() { m_text = Get<Text>(); }

void ComboScoreLabel::OnEnable() {
    if (m_text) m_text->text = Score;
}

void ComboScoreLabel::Deactivate() { Owner().SetActive(false); }

} // namespace Zephrun
