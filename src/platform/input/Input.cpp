#include "platform/input/Input.h"

#include "platform/objects/Engine.h"

namespace platform {
namespace {

struct InputState {
    Touches Fingers;
    std::uint64_t Frame = Time::Frame(); // the frame that `Fingers` was last advanced to

    // Advances the touches once for every frame, including frames in which they were not read.
    void AdvanceTo(std::uint64_t frame) {
        for (; Frame < frame; ++Frame) Fingers.NextFrame();
    }
};

} // namespace

std::span<const Touch> Input::Touches() {
    InputState& state = Engine::State<InputState>();
    if (Time::Frame() > 0) state.AdvanceTo(Time::Frame() - 1);
    return state.Fingers.Current();
}

platform::Touches& Input::Device() {
    InputState& state = Engine::State<InputState>();
    state.AdvanceTo(Time::Frame());
    return state.Fingers;
}

} // namespace platform
