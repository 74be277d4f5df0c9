#pragma once

#include "core/Platform.h"
#include "profile/ladder/ProgressLadderMasterColours.h"

namespace platform {
class Image;
}

namespace Zephrun {

class TeamSwapCharacterInformation;

// Colours a reward on the XP ladder by the state of its level. The colours are the default ones or those of
// the character that becomes available there.
class RewardColours : public Component {
    REFLECTED
public:
    void SetDefaultColours();
    void SetColoursFromCharacter(const TeamSwapCharacterInformation& character);
    // Changes nothing if the state has no colours.
    void SetColourMode(ProgressLadderElementState state);

private:
    Ref<Image> m_edgeSprite;
    Ref<Image> m_innerSprite;
    Ref<Image> m_dropShadowSprite;
    Ref<Image> m_prizeBoxImage;

    // In use; they belong to the ladder's manager or to a character's information, which outlive every page.
    const std::vector<ProgressLadderRewardColoursListElement>* m_colours = nullptr;
};

} // namespace Zephrun
