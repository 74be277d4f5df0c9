#pragma once

#include "core/Platform.h"
#include "platform/drawing/Color.h"

namespace platform {
class Picture;
class InterfaceMaterial;
} // namespace platform

namespace Zephrun {

// How far the player has got with a level of the XP ladder.
// ProgressLadderDisplayItem::ElementState is this type.
enum class ProgressLadderElementState : int32_t { Complete = 0, Active = 1, NotStarted = 2 };

// The colours of a level's panel.
struct ProgressLadderPanelColours {
    REFLECTED_RECORD
    Color m_cornerEdgeColour = Color::Rgb(0);
    Color m_cornerInnerColour = Color::Rgb(0);
    std::shared_ptr<Picture> m_backgroundTexture;
    Color m_backgroundFadeStart = Color::Rgb(0);
    Color m_backgroundFadeEnd = Color::Rgb(0);
    Color m_borderColour = Color::Rgb(0);
    std::shared_ptr<InterfaceMaterial> m_keyImageShader;
    Color m_keyImageTint = Color::Rgb(0);
};
struct ProgressLadderPanelColoursListElement {
    REFLECTED_RECORD
    std::string m_name;
    ProgressLadderElementState state{};
    ProgressLadderPanelColours colours;
};

// The colours of a reward on a level.
struct ProgressLadderRewardColours {
    REFLECTED_RECORD
    Color m_edgeColour = Color::Rgb(0);
    Color m_innerColour = Color::Rgb(0);
    Color m_dropShadowColour = Color::Rgb(0);
    std::shared_ptr<InterfaceMaterial> m_prizeBoxMaterial;
    Color m_prizeBoxTint = Color::Rgb(0);
};
struct ProgressLadderRewardColoursListElement {
    REFLECTED_RECORD
    std::string m_name;
    ProgressLadderElementState state{};
    ProgressLadderRewardColours colours;
};

struct ProgressLadderTextColours {
    REFLECTED_RECORD
    Color m_TextColour;
};
struct ProgressLadderTextColoursListElement {
    REFLECTED_RECORD
    std::string m_name;
    ProgressLadderElementState state{};
    ProgressLadderTextColours colours;
};

// The colours that the levels of the XP ladder take, by their state.
class ProgressLadderMasterColours : public Component {
    REFLECTED
public:
    std::vector<ProgressLadderPanelColoursListElement>& GetDefaultPanelColours() {
        return m_defaultPanelColours;
    }
    const std::vector<ProgressLadderRewardColoursListElement>& GeDefaultRewardColours() const {
        return m_defaultRewardColours;
    }
    const std::vector<ProgressLadderTextColoursListElement>& GeDefaultTextColours() const {
        return m_defaultTextColours;
    }

private:
    std::vector<ProgressLadderPanelColoursListElement> m_defaultPanelColours;
    std::vector<ProgressLadderRewardColoursListElement> m_defaultRewardColours;
    std::vector<ProgressLadderTextColoursListElement> m_defaultTextColours;
};

} // namespace Zephrun
