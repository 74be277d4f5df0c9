#pragma once

#include "platform/drawing/Color.h"
#include "screens/team/CharacterSpecificContent.h"

namespace platform {
class Image;
}

namespace Zephrun {

// A 2D runner built from shared images, which it tints with the current character's colors. It blinks at
// random intervals, and shows nothing for None.
class RunnerPicture : public CharacterSpecificContent {
    REFLECTED
public:
    void RefreshContent() override;

protected:
    void OnCreate() override { RefreshContent(); }
    void OnEnable() override { StartRoutine(Blink()); }

private:
    Routine Blink();

    // Indexed by the character's id.
    std::vector<Color> m_suits;
    std::vector<Color> m_scarves;
    std::vector<Ref<Image>> m_suitPieces;
    std::vector<Ref<Image>> m_scarfPieces;
    Ref<Object> m_figure;
    Ref<Object> m_eyes;
};

} // namespace Zephrun
