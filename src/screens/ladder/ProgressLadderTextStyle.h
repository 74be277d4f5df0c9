#pragma once

#include "core/Platform.h"
#include "profile/ladder/ProgressLadderMasterColours.h"

namespace platform {
class ShadowEffect;
class Text;
} // namespace platform

namespace Zephrun {

// How a text of the XP ladder looks in one state of its level.
struct FontSettings {
    REFLECTED_RECORD
    std::string name;
    ProgressLadderElementState state = ProgressLadderElementState::NotStarted;
    bool allowBorder = true; // keeps the text's outline and shadow
    bool forcedBlack = false;
};

// Gives the text on its object the colour that the ladder's master colours list for the state of its level.
class ProgressLadderTextStyle : public Component {
    REFLECTED
public:
    // Returns null if the state has no settings. The text then keeps its look.
    const FontSettings* GetFontSettingsForState(ProgressLadderElementState state) const;
    void UpdateFontSettings(ProgressLadderElementState state);

protected:
    void OnStart() override { FindParts(); }

private:
    void FindParts();

    Ref<Text> m_text;
    Color m_outline{0, 0, 0, 0}; // the text's own
    Ref<ShadowEffect> m_shadow;
    std::vector<FontSettings> fontSettingsList;
};

} // namespace Zephrun
