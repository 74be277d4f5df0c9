#pragma once

#include "platform/interface/CanvasModifier.h"
#include "platform/interface/PointerEvent.h"

namespace platform {

// Something that a finger presses: it sinks while it is held, comes back when it is released, and loses its
// colours while it cannot be used. Its colour otherwise is that of the image on its object.
class Pressable : public CanvasModifier {
    REFLECTED
public:
    bool interactable = true;
    void SetInteractable(bool isInteractable) { interactable = isInteractable; } // for authored calls
    Color disabledColor = Color::Rgb(0xD5DAE6); // laid over what is left of them then

    // Also by the groups around it.
    bool CanBePressed() const;

    void OnPointerDown(const PointerEvent&) { Hold(); }
    void OnPointerUp(const PointerEvent&) { Release(); }
    // Away from it the finger would not press it.
    void OnPointerExit(const PointerEvent&) { Release(); }
    void OnPointerEnter(const PointerEvent&) { Hold(); }
    virtual void OnPointerClick(const PointerEvent& event) = 0;

    void ApplyTo(InheritedState& inherited) const override;

protected:
    void OnDisable() override;

private:
    void Hold() { m_isHeld = CanBePressed(); }
    void Release();
    float Depth() const;

    bool m_isHeld = false;
    double m_releasedAt = -1; // by the clock that nothing slows down
};

} // namespace platform
