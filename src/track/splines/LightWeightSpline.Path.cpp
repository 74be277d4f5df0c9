/*
 * Builds a spline's knots from text and measures the curves between them. SetPath() parses the
 * whole text first, so a malformed path throws before the existing knots are touched. It then
 * places and orients the knots, refreshes their world positions and samples each curve last,
 * because the curve controls are read from those cached positions.
 */
#include "track/splines/LightWeightSpline.h"

#include "platform/Errors.h"
#include "platform/maths/Rotations.h"
#include "track/splines/Knot.h"

#include <glm/gtc/matrix_transform.hpp>

namespace Zephrun {
namespace {

struct PathPoint {
    glm::vec3 Position{0};
    // Without a value, DirectionAt() derives the direction from the neighbouring points.
    std::optional<float> Heading;
    KnotTrackType::Type Type = KnotTrackType::Type::Track;
};

PathPoint ReadPoint(std::string_view text) {
    constexpr std::string_view gap = "Gap";
    PathPoint point;
    std::string_view numbers = Trim(text);
    // The suffix is cut off first, so that only numbers reach ParseFloats().
    if (numbers.ends_with(gap)) {
        point.Type = KnotTrackType::Type::Gap;
        numbers.remove_suffix(gap.size());
    }
    std::array<float, 4> values{};
    if (ParseFloats(numbers, values)) {
        point.Heading = values[3];
    } else if (!ParseFloats(numbers, std::span(values).first(3))) {
        throw FormatError(
            "\"" + std::string(text) +
            "\" is not a path point; expected \"x y z\", then optionally a heading and \"Gap\"");
    }
    point.Position = {values[0], values[1], values[2]};
    return point;
}

std::vector<PathPoint> ReadPoints(std::string_view text) {
    std::vector<PathPoint> points;
    // A trailing comma is not ignored: the empty piece after it goes to ReadPoint() as well.
    while (true) {
        const std::size_t end = text.find(',');
        points.push_back(ReadPoint(text.substr(0, end)));
        if (end == std::string_view::npos) break;
        text.remove_prefix(end + 1);
    }
    if (points.size() < 2) throw FormatError("a path needs at least two points");
    return points;
}

// An explicit heading wins. Otherwise an inner point follows the chord between its neighbours:
// with neighbours at (0, 0, 0) and (5, 0, 20) it faces along (5, 0, 20).
glm::vec3 DirectionAt(const std::vector<PathPoint>& points, std::size_t i) {
    if (points[i].Heading) return FromEuler({0, *points[i].Heading, 0}) * glm::vec3(0, 0, 1);
    if (i == 0 || i + 1 == points.size()) return {0, 0, 1};
    return points[i + 1].Position - points[i - 1].Position;
}

// Fills the table with the curve parameters at equal distances. Returns the curve's length.
float BuildLookupTable(const Bezier::BezierControls& curve, std::vector<float>& table) {
    constexpr int samples = 8 * Knot::numDiv;
    // Running distance from the start of the curve to each sample, measured along straight chords.
    std::array<double, samples + 1> lengths{};
    glm::vec3 from = curve.controlPt0;
    for (std::size_t i = 1; i <= samples; ++i) {
        const glm::vec3 to = Bezier::PointAlongBezier(static_cast<float>(i) / samples, curve);
        lengths[i] = lengths[i - 1] + static_cast<double>(glm::distance(from, to));
        from = to;
    }
    // The last entry keeps this 1, since the loop below stops one short of it.
    table.assign(Knot::numDiv + 1, 1);
    table[0] = 0;
    std::size_t sample = 0;
    for (std::size_t part = 1; part < Knot::numDiv; ++part) {
        const double wanted = lengths.back() * static_cast<double>(part) / Knot::numDiv;
        while (lengths[sample + 1] < wanted) ++sample;
        // Interpolates within the chord that contains the wanted distance. Halfway between samples
        // 511 and 512 of 1024, the entry is 511.5 / 1024, about 0.4995. On a zero-length curve the
        // stretch is 0, so there is no division.
        const double stretch = lengths[sample + 1] - lengths[sample];
        const double into = stretch > 0 ? (wanted - lengths[sample]) / stretch : 0;
        table[part] = static_cast<float>((static_cast<double>(sample) + into) / samples);
    }
    return static_cast<float>(lengths.back());
}

} // namespace

void LightWeightSpline::SetPath(const std::string& points) {
    const std::vector<PathPoint> path = ReadPoints(points);
    m_knots.assign(path.size(), {});
    m_totalLength = 0;
    for (std::size_t i = 0; i < path.size(); ++i) {
        // Handles a third of the distance to the neighbour give a straight stretch constant speed.
        const auto handleTowards = [&](std::size_t neighbour) {
            return glm::vec3(0, 0, glm::distance(path[i].Position, path[neighbour].Position) / 3);
        };
        LightWeightKnot& knot = m_knots[i];
        knot.m_localtransform = glm::translate(glm::mat4(1), path[i].Position) *
                                glm::mat4_cast(LookRotation(DirectionAt(path, i)));
        knot.m_type = path[i].Type;
        // An end knot has one neighbour, which then sets both handles. Handles lie on the local z
        // axis, and a neighbour 12 away gives a length of 4.
        knot.m_controlPointPrev = -handleTowards(i == 0 ? 1 : i - 1);
        knot.m_controlPointNext = handleTowards(i + 1 == path.size() ? i - 1 : i + 1);
    }
    RecalulatePositions();
    // The last knot starts no curve, so its length stays 0 and its table empty.
    for (int i = 0; i + 1 < KnotCount(); ++i) {
        LightWeightKnot& knot = m_knots[static_cast<std::size_t>(i)];
        knot.m_length = BuildLookupTable(GetBezierControlsForKnots(i, i + 1), knot.m_tLut);
        m_totalLength += knot.m_length;
    }
}

} // namespace Zephrun
