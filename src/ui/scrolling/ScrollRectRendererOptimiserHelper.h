#pragma once

#include "core/Platform.h"

namespace platform {
class Graphic;
}

namespace Zephrun {

// Marks a row whose texts and images a ScrollRectRendererOptimiser switches. It is enabled while they are on.
class ScrollRectRendererOptimiserHelper : public Component {
    REFLECTED
public:
    void SetVisible(bool isVisible);

protected:
    void OnCreate() override;

private:
    void GatherGraphics();

    std::vector<Ref<Graphic>> m_graphics;
};

} // namespace Zephrun
