#pragma once

#include "platform/interface/CanvasModifier.h"
#include "platform/world/Camera.h"

#include <functional>

#include <glm/mat3x2.hpp>

namespace platform {

class Graphic;

// The root of a part of the interface. It is drawn by one camera and is invisible without one. It covers the
// screen, in units chosen so that 720 x 1280 always fit. A nested canvas only shows or hides its descendants.
class Canvas : public CanvasModifier {
    REFLECTED
public:
    static constexpr glm::vec2 ReferenceSize{720, 1280};
    static float PixelsPerUnit();

    Ref<Camera> camera;
    // Also fits the canvas to the camera at once. A plain write to `camera` is applied before drawing.
    void SetCamera(Camera* newCamera);

    // Among the canvases of one camera, higher orders are drawn on top. On a tie, the newer one is on top.
    int order = 0;

    void ApplyTo(InheritedState& inherited) const override;

    // Returns the outermost canvas above the object, which draws it, or null.
    static const Canvas* Of(const Object& object);

    // Visits every visible graphic, back to front.
    using Visitor = std::function<void(Graphic& graphic, const InheritedState& inherited)>;
    static void VisitAll(const Visitor& visitor);
    // Updates the size, scale and position of every canvas to match the screen and its camera.
    static void FitAll();

    // Returns the transform from the object's local space to pixels. It assumes that the camera is
    // orthographic and upright.
    glm::mat3x2 ToPixels(const Object& object) const;
    glm::vec2 FromPixels(const glm::vec2& pixel, const Object& object) const;

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    bool IsNested() const { return Of(Owner()) != this; } // inside another canvas
    void Fit();

    glm::vec3 m_center{0}; // the centre of the screen in world space
    float m_pixelsPerWorldUnit = 1;
};

} // namespace platform
