#include "ui/dialogs/SpriteEvolveDialog.h"

#include "platform/drawing/pictures/Picture.h"
#include "platform/text/Format.h"
#include "profile/ladder/ProgressLadderManager.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLanguage.h"

namespace Zephrun {

DESCRIBE(SpriteEvolveDialog, Component, OnShow, m_title, m_ability, m_level, m_xpReward, m_showsXPReward,
         m_image)

void SpriteEvolveDialog::SetDialogProperties(const DialogProperties& properties) {
    m_title.Set(
        Format(PQLanguage::GetText(LanguageStringIdentifier::LABEL_SPRITE_EVOLVED), properties.m_name));
    m_ability.Set(properties.m_ability);
    m_level.Set(properties.m_level);
    m_xpReward.Set(int64_t{properties.m_xpReward}); // for an IntCounter
    m_showsXPReward.Set(!ProgressLadderManager::IsAtEnd());
    m_image.Set(properties.m_image);
}

} // namespace Zephrun
