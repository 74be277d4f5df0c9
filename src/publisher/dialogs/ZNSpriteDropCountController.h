#pragma once

#include "core/Platform.h"

namespace platform {
class Text;
}

namespace Zephrun {

// Counts how often the player opens a sprite drop early, and ends it for the day at a limit.
class ZNSpriteDropCountController : public Component {
    REFLECTED
public:
    static constexpr int32_t MaxCount = 50;

    bool IsCanWheel() const { return CurCount < MaxCount; }
    void SetCurCount();
    // Shows the odds of the drop: the publisher's page if the settings name one, or else the game's own.
    void OnClickShowProbabilityPage();

protected:
    void OnCreate() override;
    void OnEnable() override;

private:
    static constexpr std::string_view CurCountTag = "CurCount";
    static constexpr std::string_view CurCountTimeTag = "CurCountTimeTag"; // such as 20270303

    void Refresh();

    Ref<Text> WheelCountText;      // how many are left; its parent disappears at the limit
    Ref<Object> WheelCountTextObj; // shown at the limit
    int32_t CurCount = 0;
};

} // namespace Zephrun
