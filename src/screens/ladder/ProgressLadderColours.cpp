#include "screens/ladder/ProgressLadderColours.h"

#include "platform/interface/Image.h"
#include "profile/ladder/FeatureUnlockManager.h"
#include "profile/ladder/ProgressLadderManager.h"
#include "ui/effects/Gradient.h"

namespace Zephrun {

DESCRIBE(ProgressLadderColours, Component, m_cornerEdgeSprite, m_cornerInnerSprite, m_cornerFillSprite,
         m_backgroundSprite, m_BorderTopSprite, m_BorderBottomSprite, m_cornerFillShadowGradient,
         m_backgroundGradient)

void ProgressLadderColours::SetDefaultColours() {
    if (auto* colours = ProgressLadderManager::GetMasterColours())
        m_colours = &colours->GetDefaultPanelColours();
}

void ProgressLadderColours::SetColoursFromCharacter(TeamSwapCharacterInformation& character) {
    m_colours = &character.m_progressLaddderPanelColours;
}

void ProgressLadderColours::SetColoursFromFeature(const UnlockableFeature& feature) {
    SetDefaultColours();
    if (!m_colours) return;
    for (ProgressLadderPanelColoursListElement& element : *m_colours) {
        const bool isReached = element.state != ProgressLadderElementState::NotStarted;
        element.colours.m_keyImageTint = isReached ? Color() : feature.m_keyImageSilhouetteTint;
    }
}

void ProgressLadderColours::SetColourMode(ProgressLadderElementState state, Image* characterImage,
                                          Image* featureImage) {
    if (!m_colours) return;
    const auto found = std::ranges::find(*m_colours, state, &ProgressLadderPanelColoursListElement::state);
    if (found == m_colours->end()) return;
    const ProgressLadderPanelColours& colours = found->colours;
    const auto tint = [](const Ref<Image>& image, const Color& color) {
        if (image) image->color = color;
    };
    tint(m_cornerEdgeSprite, colours.m_cornerEdgeColour);
    tint(m_cornerInnerSprite, colours.m_cornerInnerColour);
    tint(m_cornerFillSprite, colours.m_cornerInnerColour);
    tint(m_BorderTopSprite, colours.m_borderColour);
    tint(m_BorderBottomSprite, colours.m_borderColour);
    if (m_cornerFillShadowGradient) {
        m_cornerFillShadowGradient->SetStartColour(colours.m_cornerEdgeColour);
        m_cornerFillShadowGradient->SetEndColour(colours.m_cornerInnerColour);
    }
    if (m_backgroundGradient) {
        m_backgroundGradient->SetStartColour(colours.m_backgroundFadeStart);
        m_backgroundGradient->SetEndColour(colours.m_backgroundFadeEnd);
    }
    if (m_backgroundSprite) m_backgroundSprite->sprite = colours.m_backgroundTexture;
    for (Image* keyImage : {characterImage, featureImage}) {
        if (!keyImage) continue;
        keyImage->color = colours.m_keyImageTint;
        keyImage->material = colours.m_keyImageShader;
    }
}

} // namespace Zephrun
