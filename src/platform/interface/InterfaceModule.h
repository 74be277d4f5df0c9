#pragma once

#include "platform/interface/CanvasPainter.h"
#include "platform/interface/PointerDispatcher.h"
#include "platform/objects/Engine.h"

namespace platform {

class Renderer;

// The engine module of the interface. It dispatches touches at the start of the frame. At the end it updates
// the layouts and draws over the world.
class InterfaceModule : public EngineModule {
public:
    // Without a renderer, input and layout still work but nothing is drawn.
    explicit InterfaceModule(Renderer* renderer = nullptr) : m_renderer(renderer) {}

    void ReadInput() override;
    void Draw() override;
    void Suspend(bool suspended) override;

private:
    Renderer* m_renderer;
    PointerDispatcher m_pointers;
    CanvasPainter m_painter;
};

} // namespace platform
