/*
 * Works out which hazards and gaps the picture shows by drawing the nearby opaque meshes into a
 * small depth buffer and testing points of each hazard against it. Look() builds a fresh picture
 * for each look, fills it with the meshes that CanHide() accepts, and adds the elapsed time to the
 * Sight of each hazard that passes Shows(). Find() and Limit() read only these stored times, so
 * between two looks they answer with the state of the last one.
 */
#include "tests/RoadSight.h"

#include "platform/objects/Scene.h"
#include "platform/objects/Time.h"
#include "platform/window/Screen.h"
#include "platform/world/Camera.h"
#include "platform/world/MeshRenderer.h"
#include "platform/world/World.h"
#include "presentation/camera/CameraController.h"
#include "runner/character/Character.h"

using namespace Zephrun;

namespace {

constexpr float leastHeight = 6.0f / 1280; // of what a player notices, as a part of the picture's height
constexpr float farthest = 100;            // what lies behind this distance is lost in the haze
constexpr float besideRoad = 4;            // nothing farther from the middle lane hides the road

// The depth of the world in a small picture, drawn from the game's own meshes.
class DepthPicture {
public:
    // The bend of the road comes from the global shader values. If one is absent or the switch is
    // 0, m_bend stays zero and Bend() changes nothing.
    explicit DepthPicture(const platform::View& view)
        : m_view(view), m_toView(view.WorldToView()), m_slope(std::tan(glm::radians(view.FieldOfView) / 2)) {
        static const platform::ShaderName bend("_Bend"), isBent("TRACKBEND_ON");
        const platform::ShaderValues& globals = platform::World::Globals();
        const glm::vec4* amount = globals.Find(bend);
        const glm::vec4* isEnabled = globals.Find(isBent);
        if (!amount || !isEnabled || isEnabled->x == 0) return;
        glm::vec3 right = view.Rotation * glm::vec3(1, 0, 0);
        right = glm::normalize(glm::vec3(right.x, 0, right.z));
        // The square of amount->z is folded in here, so Bend() has only to multiply by the squared
        // depth. With a z of 0.01, a point 50 deep moves by 0.25 of the x and y amounts.
        m_bend =
            glm::mat3(m_toView) * (right * amount->x + glm::vec3(0, amount->y, 0)) * amount->z * amount->z;
    }

    // Bends each vertex once, and the triangles then share the results by index. m_points is a
    // member so that its memory serves the next mesh too.
    void Draw(const platform::Mesh& mesh, const glm::mat4& toWorld) {
        const glm::mat4 toView = m_toView * toWorld;
        m_points.clear();
        const glm::vec3 right(toView[0]), up(toView[1]), forward(toView[2]), origin(toView[3]);
        for (const glm::vec3& position : mesh.Positions())
            m_points.push_back(Bend(right * position.x + up * position.y + forward * position.z + origin));
        const std::span<const uint32_t> corners = mesh.Triangles();
        for (std::size_t i = 0; i + 2 < corners.size(); i += 3)
            DrawTriangle({m_points[corners[i]], m_points[corners[i + 1]], m_points[corners[i + 2]]});
    }

    // Whether at least a third of the hazard can be seen, from the foot of its front to the top of its back.
    bool Shows(const platform::Aabb& bounds) const {
        // The near limit also keeps the divisor in ToPicture() positive. The least height comes to
        // 0.9 of a row in this picture.
        const glm::vec3 foot = Project(bounds.Min), top = Project(bounds.Max);
        if (foot.z < m_view.Near || top.z > farthest || top.y - foot.y < leastHeight * Height) return false;
        int visible = 0;
        // Nine samples: three across, each at three steps along the slope from the front foot to
        // the back top, because `up` sets both y and z. Three visible ones make the third.
        for (const float side : {0.2f, 0.5f, 0.8f}) {
            for (const float up : {0.3f, 0.6f, 0.9f})
                visible += IsVisible(Project(glm::mix(bounds.Min, bounds.Max, glm::vec3(side, up, up))));
        }
        return visible >= 3;
    }

private:
    static constexpr int Width = 108, Height = 192;

    glm::vec3 Bend(const glm::vec3& inView) const {
        const float depth = std::max(inView.z, 0.0f);
        return inView + m_bend * depth * depth;
    }
    // Returns a position in the picture, from the bottom left, and the depth.
    glm::vec3 ToPicture(const glm::vec3& inView) const {
        // At this depth the view is 2 * m_slope * z high, and that fills all rows. With a slope of
        // 0.5 and a depth of 10, a unit takes 19.2 pixels, in both directions.
        const float scale = Height / (2 * m_slope * inView.z);
        return {inView.x * scale + Width / 2.0f, inView.y * scale + Height / 2.0f, inView.z};
    }
    glm::vec3 Project(const glm::vec3& point) const {
        return ToPicture(Bend(glm::vec3(m_toView * glm::vec4(point, 1))));
    }
    // An obstacle's own model may stand out from its collider.
    bool IsVisible(const glm::vec3& point) const {
        // A point at depth 20 is hidden only by something drawn at a depth of 18.5 or less. Where
        // nothing was drawn, the nearness is 0 and hides nothing.
        constexpr float tolerance = 1.5f;
        if (point.x < 0 || point.x >= Width || point.y < 0 || point.y >= Height) return false;
        return m_nearness[static_cast<int>(point.y) * Width + static_cast<int>(point.x)] <
               1 / (point.z - tolerance);
    }

    // Cuts off what lies behind the camera.
    void DrawTriangle(const std::array<glm::vec3, 3>& corners) {
        const auto [left, right] = std::minmax({corners[0].x, corners[1].x, corners[2].x});
        if (left > 2 * besideRoad || right < -2 * besideRoad) return;
        // Cutting a triangle at one plane leaves at most four corners: with two in front and one
        // behind, two are kept and two crossings are added. The cut must precede ToPicture(),
        // which divides by the depth.
        std::array<glm::vec3, 4> polygon;
        int count = 0;
        for (int i = 0; i < 3; ++i) {
            const glm::vec3 &from = corners[i], &to = corners[(i + 1) % 3];
            if (from.z >= m_view.Near) polygon[count++] = ToPicture(from);
            if ((from.z >= m_view.Near) != (to.z >= m_view.Near))
                polygon[count++] = ToPicture(glm::mix(from, to, (m_view.Near - from.z) / (to.z - from.z)));
        }
        for (int i = 2; i < count; ++i) Fill(polygon[0], polygon[i - 1], polygon[i]);
    }

    // Dividing by the signed area makes the shares positive inside for either winding, so both
    // faces of a triangle are drawn.
    void Fill(const glm::vec3& a, const glm::vec3& b, const glm::vec3& c) {
        const float area = (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x);
        if (area == 0) return;
        // Along a row of the picture, the shares of the corners and the nearness change evenly.
        const glm::vec3 nearness = 1.0f / glm::vec3(a.z, b.z, c.z);
        const glm::vec3 perColumn = glm::vec3(b.y - c.y, c.y - a.y, a.y - b.y) / area;
        const float nearnessPerColumn = glm::dot(perColumn, nearness);
        const int left = std::max(static_cast<int>(std::min({a.x, b.x, c.x})), 0);
        const int right = std::min(static_cast<int>(std::max({a.x, b.x, c.x})), Width - 1);
        const int bottom = std::max(static_cast<int>(std::min({a.y, b.y, c.y})), 0);
        const int top = std::min(static_cast<int>(std::max({a.y, b.y, c.y})), Height - 1);
        for (int y = bottom; y <= top; ++y) {
            const glm::vec2 start(left + 0.5f, y + 0.5f);
            const float shareOfB =
                ((c.x - start.x) * (a.y - start.y) - (c.y - start.y) * (a.x - start.x)) / area;
            const float shareOfC =
                ((a.x - start.x) * (b.y - start.y) - (a.y - start.y) * (b.x - start.x)) / area;
            glm::vec3 shares(1 - shareOfB - shareOfC, shareOfB, shareOfC);
            // Despite its name, this holds 1 / depth. The greater value is the nearer one, so the
            // order in which meshes are drawn does not matter.
            float depth = glm::dot(shares, nearness);
            for (int x = left; x <= right; ++x, shares += perColumn, depth += nearnessPerColumn) {
                if (shares.x < 0 || shares.y < 0 || shares.z < 0) continue;
                float& current = m_nearness[y * Width + x];
                current = std::max(current, depth);
            }
        }
    }

    const platform::View m_view;
    const glm::mat4 m_toView;
    const float m_slope;
    glm::vec3 m_bend{0};
    std::vector<glm::vec3> m_points;
    std::vector<float> m_nearness = std::vector<float>(Width * Height); // 1 / depth
};

bool CanHide(const MeshRenderer& renderer, const Character& runner) {
    const Material& material = renderer.CurrentMaterial();
    if (!renderer.CurrentMesh() || material.IsTransparent || renderer.Owner().IsInSubtreeOf(runner.Owner()) ||
        (material.Kind != Material::Shader::Lit && material.Kind != Material::Shader::Unlit))
        return false;
    const Bounds& box = renderer.CurrentMesh()->BoundingBox();
    const glm::mat4& toWorld = renderer.Owner().ToWorld();
    const glm::vec3 middle = renderer.Owner().PointToWorld(box.Center);
    // Half the length of the turned and scaled box along a world axis. A box with extents 1, 2 and
    // 3 that is turned by 90 degrees about y reaches 3 along x.
    const auto halfSize = [&](int axis) {
        return glm::dot(glm::abs(glm::vec3(toWorld[0][axis], toWorld[1][axis], toWorld[2][axis])),
                        box.Extents);
    };
    // One edge within the limit is enough: a middle at 10 with a half width of 7 reaches in to 3
    // and counts.
    if (std::abs(middle.x) - halfSize(0) > besideRoad) return false;
    const float ahead = middle.z - runner.CurrentPosition().z;
    const float length = halfSize(2);
    // What the runner has passed fades away when it comes between the camera and the runner.
    return ahead + length > 0 && ahead - length < farthest;
}

} // namespace

void RoadSight::Look(const Character& runner) {
    const double elapsed = Time::Real() - m_lastLook;
    // The small allowance lets four frames of 1/60 s count as a full interval despite rounding.
    if (elapsed < SecondsBetweenLooks - 0.001) return;
    m_lastLook = Time::Real();
    DepthPicture picture(CameraController::FindMainCamera()->MakeView());
    for (const MeshRenderer* renderer : Scenes::FindAll<MeshRenderer>()) {
        if (CanHide(*renderer, runner)) picture.Draw(*renderer->CurrentMesh(), renderer->Owner().ToWorld());
    }
    std::map<RoadAhead::Source, Sight> seen; // forgets what is gone, because objects are reused
    for (const RoadAhead::Hazard& hazard : RoadAhead(runner).HazardsAndGaps()) {
        // Carries the earlier time over even if the hazard is hidden now, so separate glimpses add
        // up.
        Sight& sight = seen[hazard.From] = Find(hazard.From);
        if (!picture.Shows(hazard.Bounds)) continue;
        const bool wasKnown = sight.IsKnown();
        // With this cap, a hazard needs at least four looks to become known, however long the
        // frames are.
        sight.Duration += std::min(elapsed, 0.1); // more has passed after a pause
        // Set once, when the hazard becomes known. Seen for 0.2 s, hidden for 1 s and seen for 0.2
        // s until second 10, it begins at 9.6.
        if (!wasKnown) sight.Begin = Time::Real() - sight.Duration;
    }
    m_seen = std::move(seen);
}

RoadSight::Sight RoadSight::Find(const RoadAhead::Source& source) const {
    const auto found = m_seen.find(source);
    return found == m_seen.end() ? Sight() : found->second;
}

// A hazard that has appeared since the last look has no entry yet, so Find() returns an empty
// Sight and it is removed as well.
void RoadSight::Limit(RoadAhead& road) const {
    road.Filter([this](const RoadAhead::Source& source) { return Find(source).IsKnown(); });
}
