/*
 * Implements one knot of a spline, whose handles are stored in the knot's local space so that they
 * follow when its object moves or turns.
 */
#include "track/splines/Knot.h"

#include "platform/objects/Object.h"
#include "track/splines/Spline.h"

namespace Zephrun {

DESCRIBE(Knot, Component, m_controlPointNext, m_controlPointPrev, m_tLUT, m_length)

Zephrun::Spline* Knot::Spline() const {
    const Object* parent = Owner().Parent();
    return parent ? parent->Get<Zephrun::Spline>() : nullptr;
}

glm::vec3 Knot::GetPosition() const { return Owner().Position(); }

void Knot::ResetControlPoints() {
    m_controlPointNext = {0, 0, 1};
    m_controlPointPrev = {0, 0, -1};
}

glm::vec3 Knot::ControlPointNextWorld() const { return Owner().PointToWorld(m_controlPointNext); }
glm::vec3 Knot::ControlPointPrevWorld() const { return Owner().PointToWorld(m_controlPointPrev); }
void Knot::SetControlPointNextWorld(const glm::vec3& handle) {
    m_controlPointNext = Owner().PointToLocal(handle);
}
void Knot::SetControlPointPrevWorld(const glm::vec3& handle) {
    m_controlPointPrev = Owner().PointToLocal(handle);
}

// An index past the end reads as 1, the parameter at the curve's end, so interpolation may ask for
// one entry too many. An empty table reads as 0 throughout.
float Knot::ReadTable(const std::vector<float>& table, int index) {
    if (table.empty() || index < 0) return 0;
    return static_cast<std::size_t>(index) < table.size() ? table[static_cast<std::size_t>(index)] : 1;
}

// This is a copy, so turning the object later does not change it.
void Knot::OnCreate() { m_upVector = Owner().Up(); }

} // namespace Zephrun
