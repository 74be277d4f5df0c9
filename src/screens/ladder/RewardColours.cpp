#include "screens/ladder/RewardColours.h"

#include "platform/interface/Image.h"
#include "profile/ladder/ProgressLadderManager.h"

namespace Zephrun {

DESCRIBE(RewardColours, Component, m_edgeSprite, m_innerSprite, m_dropShadowSprite, m_prizeBoxImage)

void RewardColours::SetDefaultColours() {
    if (auto* colours = ProgressLadderManager::GetMasterColours())
        m_colours = &colours->GeDefaultRewardColours();
}

void RewardColours::SetColoursFromCharacter(const TeamSwapCharacterInformation& character) {
    m_colours = &character.m_progressLaddderRewardColours;
}

void RewardColours::SetColourMode(ProgressLadderElementState state) {
    if (!m_colours) return;
    const auto found = std::ranges::find(*m_colours, state, &ProgressLadderRewardColoursListElement::state);
    if (found == m_colours->end()) return;
    const ProgressLadderRewardColours& colours = found->colours;
    if (m_edgeSprite) m_edgeSprite->color = colours.m_edgeColour;
    if (m_innerSprite) m_innerSprite->color = colours.m_innerColour;
    if (m_dropShadowSprite) m_dropShadowSprite->color = colours.m_dropShadowColour;
    if (!m_prizeBoxImage) return;
    m_prizeBoxImage->material = colours.m_prizeBoxMaterial;
    m_prizeBoxImage->color = colours.m_prizeBoxTint;
}

} // namespace Zephrun
