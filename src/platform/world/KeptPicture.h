#pragma once

#include "platform/objects/Engine.h"

namespace platform {

class Renderer;

// The last picture of the screen, kept over everything that is drawn after it. Fading it out blends from one
// state of the screen to the next, so that no part of it needs a transition of its own.
class KeptPicture {
public:
    // Keeps the picture of the last frame, with an opacity of 1.
    static void Keep();
    // At 0 the picture is released.
    static void SetOpacity(float opacity);
    static float Opacity();

private:
    friend class InterfaceModule;
    friend class WorldDrawing;

    struct State;
    static void BeginDrawing(Renderer& renderer);
    static void EndDrawing(Renderer& renderer);
};

} // namespace platform
