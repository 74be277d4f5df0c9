#pragma once

#include "track/splines/BaseSpline.h"

#include <glm/mat4x4.hpp>

namespace Zephrun {

// The spline of a lane piece. Its knots are plain records relative to its object. Their world positions are
// cached, and only RecalulatePositions() updates them.
class LightWeightSpline : public BaseSpline {
    REFLECTED
public:
    struct LightWeightKnot {
        REFLECTED_RECORD

        glm::mat4 m_localtransform{1};
        KnotTrackType::Type m_type = KnotTrackType::Type::Track;
        float m_length = 0; // length of the curve that starts here
        glm::vec3 m_controlPointNext{0, 0, 1};
        glm::vec3 m_controlPointPrev{0, 0, -1};
        std::vector<float> m_tLut;

        // In world space, as of the last RecalulatePositions(). A tangent points from the knot to a handle.
        LightweightTransform Transform;
        glm::vec3 TangentNext{0};
        glm::vec3 TangentPrev{0};
    };

    // Creates the knots from comma-separated "x y z" points. At each point the curve heads from the previous
    // point towards the next, and at both ends along z; an optional fourth number sets the heading in degrees
    // instead. "Gap" after a point starts a stretch without ground: "0 0 0, 0 0 12 Gap, 0 0 18, 0 0 30".
    void SetPath(const std::string& points);

    int KnotCount() const override { return static_cast<int>(m_knots.size()); }
    float TotalLength() const override { return m_totalLength; }
    LightweightTransform GetKnotTransform(int index) const override { return At(index).Transform; }
    KnotTrackType::Type GetKnotType(int index) const override { return At(index).m_type; }
    float GetKnotLength(int index) const override { return At(index).m_length; }
    float GetKnotLUTValue(int knotIndex, int lutIndex) const override;
    Bezier::BezierControls GetBezierControlsForKnots(int knot0Index, int knot1Index) const override;
    void RecalulatePositions() override;

    const std::vector<LightWeightKnot>& Knots() const { return m_knots; }

private:
    const LightWeightKnot& At(int index) const {
        if (index < 0 || index >= KnotCount()) ThrowNoSuchKnot(index);
        return m_knots[static_cast<std::size_t>(index)];
    }
    [[noreturn]] void ThrowNoSuchKnot(int index) const;

    std::vector<LightWeightKnot> m_knots;
    float m_totalLength = 0;
};

} // namespace Zephrun
