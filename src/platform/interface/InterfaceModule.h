#pragma once

#include "platform/interface/CanvasPainter.h"
#include "platform/interface/PointerDispatcher.h"
#include "platform/objects/Engine.h"

namespace platform {

class Renderer;

// Gives the interface its place in the frame: touches, then, at the end, layout and drawing over the world.
class InterfaceModule : public EngineModule {
public:
    // Without a renderer everything works but nothing is drawn.
    explicit InterfaceModule(Renderer* renderer = nullptr) : m_renderer(renderer) {}

    void ReadInput() override;
    void Draw() override;

private:
    Renderer* m_renderer;
    PointerDispatcher m_pointers;
    CanvasPainter m_painter;
};

} // namespace platform
