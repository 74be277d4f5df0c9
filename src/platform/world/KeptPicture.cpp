#include "platform/world/KeptPicture.h"

#include "platform/drawing/Renderer.h"

namespace platform {

struct KeptPicture::State {
    std::optional<std::uint64_t> RequestFrame;
    std::uint64_t LastDrawnFrame = 0;
    bool IsKept = false;
    float Opacity = 0;
};

void KeptPicture::Keep() {
    State& state = Engine::State<State>();
    state.RequestFrame = Time::Frame();
    state.Opacity = 1;
}

void KeptPicture::SetOpacity(float opacity) { Engine::State<State>().Opacity = opacity; }
float KeptPicture::Opacity() { return Engine::State<State>().Opacity; }

void KeptPicture::BeginDrawing(Renderer& renderer) {
    State& state = Engine::State<State>();
    const std::optional<std::uint64_t> request = std::exchange(state.RequestFrame, {});
    // A test draws only some frames, and an earlier picture would be wrong.
    if (request && state.LastDrawnFrame + 1 >= *request) {
        renderer.KeepScreen();
        state.IsKept = true;
    }
    state.LastDrawnFrame = Time::Frame();
}

void KeptPicture::EndDrawing(Renderer& renderer) {
    State& state = Engine::State<State>();
    if (!state.IsKept) return;
    if (state.Opacity > 0) return renderer.DrawKeptScreen(state.Opacity);
    renderer.ForgetKeptScreen();
    state.IsKept = false;
}

} // namespace platform
