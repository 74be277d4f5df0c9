/*
 * Evaluates a spline from its knot objects. Knot positions and handles are read anew on each call,
 * whereas the total length is summed once in OnCreate() from the lengths stored in the knots.
 * Lookups by index go through operator[], which throws rather than return a missing knot. Searches
 * for a given knot compare addresses and also check that its parent is this spline.
 */
#include "track/splines/Spline.h"

#include "platform/Errors.h"
#include "platform/objects/Object.h"
#include "platform/text/Format.h"

namespace Zephrun {

DESCRIBE(Spline, BaseSpline, m_knots, m_UID)

void Spline::OnCreate() { m_totalLength = CalculateTotalLength(); }

// --- The curve ---

LightweightTransform Spline::GetKnotTransform(int index) const {
    return LightweightTransform((*this)[index].Owner());
}

// A knot without a KnotTrackType component counts as having ground.
KnotTrackType::Type Spline::GetKnotType(int index) const {
    const KnotTrackType* type = (*this)[index].Get<KnotTrackType>();
    return type ? type->m_type : KnotTrackType::Type::Track;
}

Bezier::BezierControls Spline::GetBezierControlsForKnots(int knot0Index, int knot1Index) const {
    const Knot& from = (*this)[knot0Index];
    const Knot& to = (*this)[knot1Index];
    return {from.GetPosition(), from.ControlPointNextWorld(), to.ControlPointPrevWorld(), to.GetPosition()};
}

void Spline::RecalulatePositions() {
    throw NotImplementedError("spline \"" + Name() + "\" has no cached positions to recalculate");
}

float Spline::PointAndTangentAlongSpline(glm::vec3& point, glm::vec3& tangent, int knot, float t,
                                         bool reverse) const {
    const float length = PointAndTangentAlongSpline(point, tangent, knot, t);
    // Only the tangent is flipped; `t` still runs from this knot towards the next.
    if (reverse) tangent = -tangent;
    return length;
}

// Walks the curves until the wanted distance falls into one. With lengths 10 and 30, a ratio of
// 0.5 wants 20, which is 10 into the second curve and gives the parameter 1/3.
glm::vec3 Spline::PointOnSpline(float ratio) const {
    if (ratio >= 1) return GetTailKnot().m_location;
    const float wanted = m_totalLength * ratio;
    float before = 0;
    for (int knot = 0; ratio > 0 && knot + 1 < KnotCount(); ++knot) {
        const float length = GetKnotLength(knot);
        // A zero-length curve is passed over, which also avoids dividing by zero.
        if (length > 0 && wanted <= before + length) {
            return Bezier::PointAlongBezier((wanted - before) / length,
                                            GetBezierControlsForKnots(knot, knot + 1));
        }
        before += length;
    }
    return (*this)[0].GetPosition();
}

// This is the middle of the straight line between the end knots, so on a bent spline it can lie
// off the curve.
glm::vec3 Spline::GetApproximateMidPoint() const {
    return (GetKnotTransform(0).m_location + GetTailKnot().m_location) * 0.5f;
}

float Spline::CalculateTotalLength() const {
    float length = 0;
    for (int knot = 0; knot < KnotCount(); ++knot) length += GetKnotLength(knot);
    return length;
}

// --- The knots ---

Knot& Spline::operator[](int knotIndex) const {
    // An index within range can still give null, because the list holds references to other
    // objects.
    Knot* knot = knotIndex >= 0 && knotIndex < KnotCount()
                     ? m_knots[static_cast<std::size_t>(knotIndex)].Get()
                     : nullptr;
    if (!knot) {
        throw OutOfRangeError("spline \"" + Name() + "\" has no knot " + std::to_string(knotIndex));
    }
    return *knot;
}

// Returns null for an empty spline, where operator[] would throw.
Knot* Spline::GetHeadKnot() const { return m_knots.empty() ? nullptr : m_knots.front().Get(); }

int Spline::GetKnotIndex(const Knot& knot) const {
    if (m_knots.empty()) throw InvalidOperationError("No knots to search in " + Name());
    if (const Spline* spline = knot.Spline(); spline != this) {
        throw InvalidArgumentError("knot " + knot.Name() + " is part of spline " +
                                   (spline ? spline->Name() : "none") + ", not us, " + Name());
    }
    // A child of this spline need not be in the list, so the parent check above does not replace
    // this search.
    const auto found = std::ranges::find(m_knots, &knot, [](const auto& own) { return own.Get(); });
    if (found == m_knots.end()) {
        throw InvalidArgumentError("Couldn't find position of knot " + knot.Name());
    }
    return static_cast<int>(found - m_knots.begin());
}

// Returns null for the first knot, but throws for a knot of another spline, as GetKnotIndex()
// does.
Knot* Spline::GetKnotBefore(const Knot& knot) const {
    const int index = GetKnotIndex(knot);
    return index > 0 ? &(*this)[index - 1] : nullptr;
}

Knot* Spline::GetKnotAfter(const Knot& knot) const {
    const int index = GetKnotIndex(knot);
    return index + 1 < KnotCount() ? &(*this)[index + 1] : nullptr;
}

// Makes the same checks as GetKnotIndex(), but answers false instead of throwing.
bool Spline::ContainsKnot(const Knot& knot) const {
    return knot.Spline() == this &&
           std::ranges::find(m_knots, &knot, [](const auto& own) { return own.Get(); }) != m_knots.end();
}

} // namespace Zephrun
