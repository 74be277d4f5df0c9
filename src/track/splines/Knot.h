#pragma once

#include "core/Platform.h"

#include <glm/vec3.hpp>

namespace Zephrun {

class Spline;

// A point of a `Spline`, on a child object of the spline. It has a handle for the curve on either side.
class Knot : public Component {
    REFLECTED
public:
    static constexpr std::string_view Namespace = "Zephrun.Splines";
    // The lookup table divides a curve into this many parts of equal length, so it has numDiv + 1 entries.
    static constexpr int numDiv = 128;

    // Null if the knot's parent is not a spline.
    Zephrun::Spline* Spline() const;
    glm::vec3 GetPosition() const;

    // The handles, in the knot's local space.
    const glm::vec3& ControlPointNext() const { return m_controlPointNext; }
    const glm::vec3& ControlPointPrev() const { return m_controlPointPrev; }
    void SetControlPointNext(const glm::vec3& handle) { m_controlPointNext = handle; }
    void SetControlPointPrev(const glm::vec3& handle) { m_controlPointPrev = handle; }
    void ResetControlPoints();

    glm::vec3 ControlPointNextWorld() const;
    glm::vec3 ControlPointPrevWorld() const;
    void SetControlPointNextWorld(const glm::vec3& handle);
    void SetControlPointPrevWorld(const glm::vec3& handle);

    // The vectors from the knot to its handles.
    glm::vec3 GetTangentNext() const { return ControlPointNextWorld() - GetPosition(); }
    glm::vec3 GetTangentPrev() const { return ControlPointPrevWorld() - GetPosition(); }

    // The length of the curve that starts at this knot.
    float Length() const { return m_length; }
    int GetLUTLength() const { return static_cast<int>(m_tLUT.size()); }
    float GetLUTValue(int index) const { return ReadTable(m_tLUT, index); }
    // Returns 0 for an empty table or a negative index, and 1 past the end.
    static float ReadTable(const std::vector<float>& table, int index);

    // The knot's up vector at the time it was created.
    const glm::vec3& UpVector() const { return m_upVector; }
    void SetUpVector(const glm::vec3& up) { m_upVector = up; }

protected:
    void OnCreate() override;

private:
    glm::vec3 m_controlPointNext{0, 0, 1};
    glm::vec3 m_controlPointPrev{0, 0, -1};
    std::vector<float> m_tLUT;
    float m_length = 0;
    glm::vec3 m_upVector{0, 1, 0};
};

} // namespace Zephrun
