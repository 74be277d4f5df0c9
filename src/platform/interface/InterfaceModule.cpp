#include "platform/interface/InterfaceModule.h"

#include "platform/drawing/Renderer.h"
#include "platform/input/Input.h"
#include "platform/input/Typing.h"
#include "platform/interface/InputField.h"
#include "platform/interface/Layout.h"
#include "platform/interface/ScreenMemory.h"
#include "platform/objects/Guarded.h"
#include "platform/window/Screen.h"
#include "platform/world/KeptPicture.h"

#include <glm/gtc/matrix_transform.hpp>

namespace platform {

void InterfaceModule::ReadInput() {
    // Only now is the last frame on the screen. Drawing it can take long, if it shows a new page.
    ScreenMemory::Get().Record();
    for (const Keystroke& keystroke : Typing::TakeKeystrokes()) {
        InputField* const field = InputField::ForTyping();
        if (field) RunGuarded(*field, "Type", [&] { field->Type(keystroke); });
    }
    m_pointers.Dispatch(Input::Touches());
    if (const std::optional<WheelTurn> turn = Input::CurrentWheelTurn()) m_pointers.TurnWheel(*turn);
}

void InterfaceModule::Draw() {
    Canvas::FitAll();
    Layout::LayOutAll();
    if (!m_renderer) return;
    const glm::vec2 screen = Screen::Size();
    m_renderer->DrawInterface(m_painter.Paint(), glm::ortho(0.0f, screen.x, 0.0f, screen.y));
    KeptPicture::EndDrawing(*m_renderer);
}

// Something else has covered the game meanwhile.
void InterfaceModule::Suspend(bool) { ScreenMemory::Get().Clear(); }

} // namespace platform
