/*
 * Checks a spline whose knots are separate child objects. Positions are worked out from the
 * objects when asked for, so moving the path shows at once and no recalculation step exists. A
 * place on the spline is a knot index with a parameter on the stretch that follows, and
 * GetTransform can turn it into a pose later.
 */
#include "track/splines/Spline.h"

#include "platform/maths/Rotations.h"
#include "tests/platform/EngineTest.h"
#include "tests/track/AuthoredObject.h"

namespace {

using namespace Zephrun;

// A spline with knots at z = 0, 4 and 24.
class SplineTest : public EngineTest {
protected:
    // Must be declared before m_spline, which is initialised from it. The first knot has a lookup
    // table and the second has none, so both cases can be tested.
    Object& m_object = InstantiateXml(R"xml(
        <object name="path">
          <Spline m_knots="first, second, third"/>
          <object name="first"><Knot m_length="4" m_tLUT="0, 0.25, 1"/></object>
          <object name="second" position="0 0 4">
            <Knot m_length="20" m_controlPointNext="0 0 6" m_controlPointPrev="0 0 -1"/>
            <KnotTrackType m_type="Gap"/>
          </object>
          <object name="third" position="0 0 24"><Knot m_controlPointPrev="0 0 -6"/></object>
        </object>)xml");
    Spline& m_spline = *m_object.Get<Spline>();
};

TEST_F(SplineTest, FollowsItsKnots) {
    EXPECT_EQ(m_spline.KnotCount(), 3);
    // The sum of the authored m_length values, 4 and 20; the last knot has no stretch after it and
    // adds nothing.
    EXPECT_EQ(m_spline.TotalLength(), 24);
    EXPECT_EQ(m_spline.GetKnotType(0), KnotTrackType::Type::Track);
    EXPECT_EQ(m_spline.GetKnotType(1), KnotTrackType::Type::Gap);
    m_object.SetPosition({0, 0, 100});
    EXPECT_EQ(m_spline.GetTailKnot().m_location, glm::vec3(0, 0, 124));
    EXPECT_EQ(m_spline.PointOnSpline(0), glm::vec3(0, 0, 100));
    EXPECT_EQ(m_spline.PointOnSpline(1), glm::vec3(0, 0, 124));
    // 14 units along is 4 on the first stretch and 10 of the 20 on the second, so local z = 14
    // and, with the object moved, 114.
    EXPECT_NEAR(m_spline.PointOnSpline(14.0f / 24).z, 114, 0.001f);
    EXPECT_THROW(m_spline.GetKnotLength(3), OutOfRangeError);
    // This kind of spline refuses the call with an error instead of ignoring it.
    EXPECT_THROW(m_spline.RecalulatePositions(), NotImplementedError);
}

TEST_F(SplineTest, FindsWhereAPlaneCrosses) {
    // The plane faces along z, so the x and y of the point given for it make no difference.
    const auto cross = [&](float z) { return m_spline.FindAdjacentPointOnSpline({5, 1, z}, {0, 0, 1}); };
    BaseSpline::SplinePosition place = cross(14);
    EXPECT_TRUE(place.m_valid);
    EXPECT_EQ(place.m_knotIndex, 1);
    EXPECT_NEAR(place.m_position.z, 14, 0.011f);
    EXPECT_EQ(place.m_spline, &m_spline);
    // A plane 0.005 past the end still counts and gives the last knot with parameter 0, not the
    // second knot with parameter 1. A plane a whole unit away gives an invalid position.
    place = cross(24.005f);
    EXPECT_EQ(place.m_knotIndex, 2);
    EXPECT_EQ(place.m_t, 0);
    EXPECT_FALSE(cross(-1).m_valid);
    EXPECT_FALSE(cross(25).m_valid);
}

TEST_F(SplineTest, FindsTheNearestPointAndItsPose) {
    BaseSpline::SplinePosition place = m_spline.FindNearestPointOnSpline({3, 0, 14});
    EXPECT_EQ(place.m_knotIndex, 1);
    EXPECT_NEAR(place.m_position.z, 14, 0.02f);
    place.m_offset = {1, 2, 0};
    // The object turns after the place was found, so GetTransform has to work from the knot and
    // parameter and not from the stored position.
    m_object.SetRotation(FromEuler({0, 90, 0}));
    glm::vec3 position;
    glm::quat rotation;
    BaseSpline::GetTransform(position, rotation, place, true);
    // The turn takes (0, 0, 14) to (14, 0, 0). The offset turns with the path: 1 to the right
    // becomes z = -1, and 2 up stays up. The last argument reverses the heading to -x but does not
    // mirror the offset.
    EXPECT_LT(glm::distance(position, {14, 2, -1}), 0.02f);
    EXPECT_LT(glm::distance(rotation * glm::vec3(0, 0, 1), {-1, 0, 0}), 0.001f);
    EXPECT_LT(glm::distance(rotation * glm::vec3(0, 1, 0), {0, 1, 0}), 0.001f);
}

TEST_F(SplineTest, LooksUpItsKnotsAndTheirTables) {
    Knot& second = m_spline[1];
    EXPECT_EQ(m_spline.GetKnotBefore(second), &m_spline[0]);
    EXPECT_EQ(m_spline.GetKnotAfter(second), &m_spline[2]);
    EXPECT_EQ(m_spline.GetKnotAfter(m_spline[2]), nullptr);
    // Indices outside the table give its first or last entry, and a knot without a table gives 0.
    EXPECT_EQ(m_spline[0].GetLUTValue(-1), 0);
    EXPECT_EQ(m_spline[0].GetLUTValue(1), 0.25f);
    EXPECT_EQ(m_spline[0].GetLUTValue(3), 1);
    EXPECT_EQ(second.GetLUTValue(3), 0);

    // Once detached from the path, the knot no longer belongs to the spline. ContainsKnot reports
    // that quietly, while GetKnotIndex throws.
    second.Owner().SetParent(nullptr);
    EXPECT_FALSE(m_spline.ContainsKnot(second));
    EXPECT_THROW(m_spline.GetKnotIndex(second), InvalidArgumentError);
}

} // namespace
