#pragma once

#include "core/Platform.h"
#include "profile/ladder/ProgressLadderMasterColours.h"

namespace platform {
class Image;
}

namespace Zephrun {

class Gradient;
class TeamSwapCharacterInformation;
struct UnlockableFeature;

// Colours the panel of a level of the XP ladder by the level's state. The colours are the default ones or
// those of the character that becomes available there.
class ProgressLadderColours : public Component {
    REFLECTED
public:
    void SetDefaultColours();
    void SetColoursFromCharacter(TeamSwapCharacterInformation& character);
    // Uses the default colours, and writes the tints of the feature's picture into them. So all levels with
    // default colours have these tints until the next call.
    void SetColoursFromFeature(const UnlockableFeature& feature);
    // Changes nothing if the state has no colours. The key images may be null.
    void SetColourMode(ProgressLadderElementState state, Image* characterImage, Image* featureImage);

private:
    Ref<Image> m_cornerEdgeSprite;
    Ref<Image> m_cornerInnerSprite;
    Ref<Image> m_cornerFillSprite;
    Ref<Image> m_backgroundSprite;
    Ref<Image> m_BorderTopSprite;
    Ref<Image> m_BorderBottomSprite;
    Ref<Gradient> m_cornerFillShadowGradient;
    Ref<Gradient> m_backgroundGradient;

    // In use; they belong to the ladder's manager or to a character's information, which outlive every page.
    std::vector<ProgressLadderPanelColoursListElement>* m_colours = nullptr;
};

} // namespace Zephrun
