/*
 * Serves curve data for a spline from its knot records. RecalulatePositions() combines each local
 * transform with the object's and stores the world results, from which the curve controls are
 * assembled. It must therefore run again after the object or a knot has moved, or the curves stay
 * at the old place. Lookups by knot index throw if the index is out of range.
 */
#include "track/splines/LightWeightSpline.h"

#include "platform/Errors.h"
#include "platform/objects/Object.h"
#include "track/splines/Knot.h"

namespace Zephrun {

DESCRIBE_RECORD(LightWeightSpline::LightWeightKnot, m_localtransform, m_type, m_length, m_controlPointNext,
                m_controlPointPrev, m_tLut)
DESCRIBE(LightWeightSpline, BaseSpline, m_knots, m_totalLength, SetPath)

float LightWeightSpline::GetKnotLUTValue(int knotIndex, int lutIndex) const {
    return Knot::ReadTable(At(knotIndex).m_tLut, lutIndex);
}

Bezier::BezierControls LightWeightSpline::GetBezierControlsForKnots(int knot0Index, int knot1Index) const {
    const LightWeightKnot& from = At(knot0Index);
    const LightWeightKnot& to = At(knot1Index);
    return {from.Transform.m_location, from.Transform.m_location + from.TangentNext,
            to.Transform.m_location + to.TangentPrev, to.Transform.m_location};
}

void LightWeightSpline::RecalulatePositions() {
    const glm::mat4& toWorld = Owner().ToWorld();
    for (LightWeightKnot& knot : m_knots) {
        const glm::mat4 world = toWorld * knot.m_localtransform;
        knot.Transform = LightweightTransform(world);
        // The 3x3 part leaves out the translation, because a tangent is an offset and not a point.
        knot.TangentNext = glm::mat3(world) * knot.m_controlPointNext;
        knot.TangentPrev = glm::mat3(world) * knot.m_controlPointPrev;
    }
}

void LightWeightSpline::ThrowNoSuchKnot(int index) const {
    throw OutOfRangeError("spline \"" + Name() + "\" has no knot " + std::to_string(index));
}

} // namespace Zephrun
