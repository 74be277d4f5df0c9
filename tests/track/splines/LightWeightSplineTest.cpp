/*
 * Builds splines from a text path and checks their knots, their lookup tables and the positions
 * they keep. A path lists its knots separated by commas, each with three coordinates and
 * optionally a heading in degrees or a track type. World positions are stored and change only in
 * RecalulatePositions, so a moved object needs that call before its spline is read again.
 */
#include "track/splines/LightWeightSpline.h"

#include "platform/Errors.h"
#include "platform/maths/Rotations.h"
#include "tests/platform/EngineTest.h"
#include "tests/track/AuthoredObject.h"

namespace {

using namespace Zephrun;

class LightWeightSplineTest : public EngineTest {
protected:
    LightWeightSpline& Make(const std::string& path) {
        return *InstantiateXml("<object><LightWeightSpline Path='" + path + "'/></object>")
                    .Get<LightWeightSpline>();
    }
};

TEST_F(LightWeightSplineTest, CreatesKnotsFromAPath) {
    const LightWeightSpline& gap = Make("0 0 0, 0 0 12 Gap, 0 0 18, 0 0 30");
    ASSERT_EQ(gap.KnotCount(), 4);
    EXPECT_NEAR(gap.TotalLength(), 30, 0.001f);
    // The type and length of a knot describe the stretch from it to the next knot, here from z =
    // 12 to 18. The gap still counts towards the total length.
    EXPECT_EQ(gap.GetKnotType(1), KnotTrackType::Type::Gap);
    EXPECT_EQ(gap.GetKnotType(2), KnotTrackType::Type::Track);
    EXPECT_NEAR(gap.GetKnotLength(1), 6, 0.001f);
    // A table maps equal steps of distance to curve parameters. Entries run from 0 to 128
    // inclusive, and on a straight stretch both grow alike, so entry 64 holds 0.5.
    for (const int entry : {0, 31, 64, 128}) {
        EXPECT_NEAR(gap.GetKnotLUTValue(0, entry), static_cast<float>(entry) / 128, 0.0001f);
    }
}

TEST_F(LightWeightSplineTest, LookupTablesGiveEqualDistancesOnBends) {
    const LightWeightSpline& bend = Make("0 0 0, 10 3 10 90");
    const Bezier::BezierControls curve = bend.GetBezierControlsForKnots(0, 1);
    EXPECT_NEAR(bend.TotalLength(), Bezier::CalculateLength(curve), 0.001f);
    // FindParameter turns a share of the length into a curve parameter. On a bend equal parameter
    // steps cover unequal distances, so each quarter is measured along the curve itself.
    for (int part = 0; part < 4; ++part) {
        const float quarter = static_cast<float>(part) / 4;
        EXPECT_NEAR(Bezier::CalculateSegmentLengthRecursive(bend.FindParameter(0, quarter),
                                                            bend.FindParameter(0, quarter + 0.25f), curve),
                    bend.TotalLength() / 4, 0.01f);
    }
    // FindRatio rounds down to a table entry.
    EXPECT_EQ(bend.FindRatio(0, 0), 0);
    EXPECT_EQ(bend.FindRatio(0, 1), 1);
    // A parameter midway between entries 100 and 101 gives the ratio of entry 100.
    EXPECT_EQ(bend.FindRatio(0, (bend.GetKnotLUTValue(0, 100) + bend.GetKnotLUTValue(0, 101)) / 2),
              100.0f / 128);
}

TEST_F(LightWeightSplineTest, FollowsItsObjectOnlyWhenRecalculated) {
    LightWeightSpline& spline = Make("1 0 0, 1 0 30");
    spline.RecalulatePositions();
    spline.Owner().SetPose({0, 5, 0}, FromEuler({0, 90, 0}));
    EXPECT_LT(glm::distance(spline.GetTailKnot().m_location, {1, 0, 30}), 0.001f);
    spline.RecalulatePositions();
    // A quarter turn about y takes local (1, 0, 30) to (30, 0, -1), and the object's height adds
    // 5. The first control point is a third of the way along, hence x = 10.
    EXPECT_LT(glm::distance(spline.GetTailKnot().m_location, {30, 5, -1}), 0.001f);
    EXPECT_LT(glm::distance(spline.GetTailKnot().Forwards(), {1, 0, 0}), 0.001f);
    EXPECT_LT(glm::distance(spline.GetBezierControlsForKnots(0, 1).controlPt1, {10, 5, -1}), 0.001f);
}

// In order: no knots, a single knot, a missing coordinate, a coordinate that is not a number, an
// unknown type and an empty entry between commas.
TEST_F(LightWeightSplineTest, RejectsMalformedPaths) {
    for (const char* path :
         {"", "0 0 0", "0 0, 0 0 30", "0 0 0, 0 0 x", "0 0 0, 0 0 30 Hole", "0 0 0,, 0 0 30"}) {
        EXPECT_THROW(Make(path), DataError) << path;
    }
}

} // namespace
