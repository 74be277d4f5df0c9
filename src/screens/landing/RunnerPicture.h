#pragma once

#include "core/Platform.h"
#include "platform/drawing/Color.h"

namespace platform {
class Image;
}

namespace Zephrun {

// A 2D runner built from shared images, tinted with one runner's colors. It blinks at random intervals.
class RunnerPicture : public Component {
    REFLECTED
protected:
    void OnCreate() override;
    void OnEnable() override { StartRoutine(Blink()); }

private:
    Routine Blink();

    Color m_suit;
    Color m_scarf;
    std::vector<Ref<Image>> m_suitPieces;
    std::vector<Ref<Image>> m_scarfPieces;
    Ref<Object> m_eyes;
};

} // namespace Zephrun
