#pragma once

#include "track/splines/BaseSpline.h"
#include "track/splines/Knot.h"

namespace Zephrun {

// A spline whose knots are child objects, so it always reflects their current positions.
class Spline : public BaseSpline {
    REFLECTED
public:
    enum class LaneSurfaceTag { Grass = 0 };
    static constexpr float LaneToPavementDistance = 2.25f;

    using BaseSpline::PointAndTangentAlongSpline;

    int KnotCount() const override { return static_cast<int>(m_knots.size()); }
    float TotalLength() const override { return m_totalLength; }
    LightweightTransform GetKnotTransform(int index) const override;
    KnotTrackType::Type GetKnotType(int index) const override;
    float GetKnotLength(int index) const override { return (*this)[index].Length(); }
    float GetKnotLUTValue(int knotIndex, int lutIndex) const override {
        return (*this)[knotIndex].GetLUTValue(lutIndex);
    }
    Bezier::BezierControls GetBezierControlsForKnots(int knot0Index, int knot1Index) const override;
    // Throws NotImplementedError: this spline caches no positions.
    void RecalulatePositions() override;

    float PointAndTangentAlongSpline(glm::vec3& point, glm::vec3& tangent, int knot, float t,
                                     bool reverse) const;
    // The point at a fraction of the total length. Within a curve the fraction is used as the parameter, so
    // the spacing is not exactly even.
    glm::vec3 PointOnSpline(float ratio) const;
    glm::vec3 GetApproximateMidPoint() const;
    float CalculateTotalLength() const;

    const std::vector<Ref<Knot>>& Knots() const { return m_knots; }
    Knot& operator[](int knotIndex) const;
    Knot* GetHeadKnot() const;
    // The next three methods throw if the knot does not belong to this spline.
    int GetKnotIndex(const Knot& knot) const;
    Knot* GetKnotBefore(const Knot& knot) const;
    Knot* GetKnotAfter(const Knot& knot) const;
    bool ContainsKnot(const Knot& knot) const;

    int UID() const { return m_UID; }
    int RouteNodeIndex() const { return m_routeNodeIndex; }
    void SetRouteNodeIndex(int index) { m_routeNodeIndex = index; }
    LaneSurfaceTag GetLaneSurfaceTag(bool /*reverse*/) const { return LaneSurfaceTag::Grass; }

protected:
    void OnCreate() override;

private:
    std::vector<Ref<Knot>> m_knots;
    float m_totalLength = 0;
    int m_UID = 0;
    int m_routeNodeIndex = 0;
};

} // namespace Zephrun
