#include "platform/input/Input.h"

#include "platform/input/Typing.h"
#include "platform/objects/Engine.h"
#include "platform/window/Screen.h"

#include <glm/trigonometric.hpp>

namespace platform {
namespace {

constexpr std::uint64_t framesBetweenKeys = 2;
constexpr float tiltAngle = glm::radians(45.0f);
constexpr float fullTiltDrag = 0.12f; // in lengths of the screen's shorter side

struct KeyPress {
    Key Pressed;
    std::uint64_t Frame; // the frame that sees it
};

struct InputState {
    std::vector<KeyPress> Keys;
    WheelTurn Wheel;
    std::uint64_t WheelFrame = 0; // the frame that sees `Wheel`
    int TiltDirection = 0;        // of the held arrow keys
    float DragTilt = 0;           // from -1 to 1, before the movement of the current frame
    Touches Fingers;
    std::uint64_t Frame = Time::Frame(); // the frame that `Fingers` was last advanced to
    TimeSpan LastUse{};

    // Advances the touches once for every frame, including frames in which they were not read.
    void AdvanceTo(std::uint64_t frame) {
        if (!Fingers.Current().empty()) LastUse = Time::Uptime();
        for (; Frame < frame; ++Frame) {
            DragTilt = CurrentDragTilt();
            Fingers.NextFrame();
        }
    }

    // A drag beyond the full tilt adds nothing, so that turning back acts at once.
    float CurrentDragTilt() const {
        const std::span<const Touch> touches = Fingers.Current();
        const Touch::Phase phase = touches.empty() ? Touch::Phase::Ended : touches.front().State;
        if (phase != Touch::Phase::Moved && phase != Touch::Phase::Stationary) return 0;
        const glm::ivec2 screen = Screen::Size();
        const float fullTilt = fullTiltDrag * static_cast<float>(std::min(screen.x, screen.y));
        return std::clamp(DragTilt + touches.front().Movement.x / fullTilt, -1.0f, 1.0f);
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

std::optional<Key> Input::CurrentKey() {
    const std::vector<KeyPress>& keys = Engine::State<InputState>().Keys;
    const auto press = std::ranges::find(keys, Time::Frame(), &KeyPress::Frame);
    return press == keys.end() ? std::nullopt : std::optional(press->Pressed);
}

void Input::PressKey(Key key) {
    InputState& state = Engine::State<InputState>();
    state.LastUse = Time::Uptime();
    if (Typing::CaretPosition()) return;
    std::vector<KeyPress>& keys = state.Keys;
    std::erase_if(keys, [](const KeyPress& press) { return press.Frame < Time::Frame(); });
    keys.push_back({key, keys.empty() ? Time::Frame() + 1 : keys.back().Frame + framesBetweenKeys});
}

std::optional<WheelTurn> Input::CurrentWheelTurn() {
    const InputState& state = Engine::State<InputState>();
    return state.WheelFrame > 0 && state.WheelFrame == Time::Frame() ? std::optional(state.Wheel)
                                                                     : std::nullopt;
}

void Input::TurnWheel(const WheelTurn& turn) {
    InputState& state = Engine::State<InputState>();
    if (state.WheelFrame != Time::Frame() + 1) state.Wheel.Notches = {0, 0};
    state.WheelFrame = Time::Frame() + 1;
    state.Wheel = {turn.Position, state.Wheel.Notches + turn.Notches};
}

TimeSpan Input::LastUse() { return Engine::State<InputState>().LastUse; }

glm::vec3 Input::Acceleration() {
    Touches(); // advances them to this frame
    const InputState& state = Engine::State<InputState>();
    const float tilt = static_cast<float>(state.TiltDirection) + state.CurrentDragTilt();
    const float angle = tiltAngle * std::clamp(tilt, -1.0f, 1.0f);
    return {std::sin(angle), -std::cos(angle), 0};
}

void Input::SetTilt(int direction) { Engine::State<InputState>().TiltDirection = direction; }

} // namespace platform
