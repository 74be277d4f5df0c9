#pragma once

#include "platform/interface/CanvasModifier.h"
#include "platform/interface/PointerEvent.h"

namespace platform {

// The base class of buttons and toggles. It sinks while it is held, springs back when it is released, and
// turns grey while it is not interactable. Otherwise it has the colour of the image on its object.
class Pressable : public CanvasModifier {
    REFLECTED
public:
    bool interactable = true;
    void SetInteractable(bool isInteractable) { interactable = isInteractable; } // for calls from data files
    Color disabledColor = Color::Rgb(0xD5DAE6);                                  // tints the greyscale image

    // Also asks whether its page takes input.
    bool CanBePressed() const;

    void OnPointerDown(const PointerEvent&) { Hold(); }
    void OnPointerUp(const PointerEvent&) { Release(); }
    // Lifting the finger outside does not click, so the element springs back.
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
    double m_releasedAt = -1; // in real time
};

} // namespace platform
