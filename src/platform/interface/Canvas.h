#pragma once

#include "platform/interface/CanvasModifier.h"
#include "platform/world/Camera.h"

#include <functional>

#include <glm/mat3x2.hpp>

namespace platform {

class Graphic;

// A part of the interface, drawn by one camera; without a camera it is not seen. It covers the screen and is
// measured in units of which 720 x 1280 always fit on it. A canvas inside another one is a switch for what
// stands below it.
class Canvas : public CanvasModifier {
    REFLECTED
public:
    static constexpr glm::vec2 ReferenceSize{720, 1280};
    static float PixelsPerUnit();

    Ref<Camera> camera;
    // Also fits the canvas to the camera now; after a plain write that happens at the end of the frame.
    void SetCamera(Camera* newCamera);

    // Among the canvases of one camera the higher ones cover the lower ones. Where the numbers are equal the
    // younger ones cover the older ones.
    int order = 0;

    void ApplyTo(InheritedState& inherited) const override;

    // Everything that is shown, from the back to the front.
    using Visitor = std::function<void(Graphic& graphic, const InheritedState& inherited)>;
    static void VisitAll(const Visitor& visitor);
    // Brings all of them in line with the screen and their cameras.
    static void FitAll();

    // From the object's own space to pixels. Cameras of the interface are orthographic and upright.
    glm::mat3x2 ToPixels(const Object& object) const;
    glm::vec2 FromPixels(const glm::vec2& pixel, const Object& object) const;

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    bool IsInside() const; // another canvas
    void Fit();

    glm::vec3 m_center{0}; // of the screen, in the world
    float m_pixelsPerWorldUnit = 1;
};

} // namespace platform
