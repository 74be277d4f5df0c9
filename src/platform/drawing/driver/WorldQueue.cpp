#include "platform/drawing/driver/WorldQueue.h"

#include <bit>

#include <glm/gtc/matrix_access.hpp>

namespace platform {
namespace {

WorldQueue::Pass PassOf(const Material& material) {
    if (material.Kind == Material::Shader::Backdrop) return WorldQueue::Pass::Backdrop;
    const bool isBlended = material.IsTransparent || material.Kind == Material::Shader::Glow;
    return isBlended ? WorldQueue::Pass::Blended : WorldQueue::Pass::Solid;
}

std::array<uint8_t, 4> SurfaceOf(Material::Shader shader) {
    switch (shader) {
    case Material::Shader::Lit:
        return {255, 255, 255, 0};
    case Material::Shader::Glow:
        return {0, 255, 255, 255};
    case Material::Shader::Backdrop:
        return {0, 0, 0, 0};
    default:
        return {0, 255, 255, 0};
    }
}

// Whether two materials can share a call: colours travel with each thing, the rest is the driver's state.
bool IsSameState(const Material& a, const Material& b) {
    if (&a == &b) return true;
    return a.Texture == b.Texture && a.IsTwoSided == b.IsTwoSided && a.Values.IsEmpty() && b.Values.IsEmpty();
}

// What a view sees, as planes through the camera.
class Sight {
public:
    Sight(const View& view, float aspect, const glm::vec4& bend)
        : m_view(view), m_toView(view.WorldToView()), m_bend(bend) {
        const float height =
            view.HalfHeight > 0 ? view.HalfHeight : std::tan(glm::radians(view.FieldOfView) / 2);
        m_slope = {height * aspect, height};
        m_lean = view.HalfHeight > 0 ? glm::vec2(1) : glm::sqrt(1.0f + m_slope * m_slope);
    }

    // The distance along the view, or none when nothing of the ball can be seen.
    std::optional<float> Find(glm::vec3 centre, float radius, int layer) const {
        glm::vec3 seen(m_toView * glm::vec4(centre, 1));
        const float limit =
            m_view.CullDistances[layer] > 0 ? std::min(m_view.CullDistances[layer], m_view.Far) : m_view.Far;
        if (seen.z + radius < m_view.Near || seen.z - radius > limit) return std::nullopt;
        if (!(radius < 1e9f)) return std::max(seen.z, 0.0f); // never culled
        // The bend moves the ball, and its far side more than its middle.
        const float near = std::max(seen.z - radius, 0.0f) * m_bend.z;
        const float far = std::max(seen.z + radius, 0.0f) * m_bend.z;
        const glm::vec2 shift = glm::vec2(m_bend) * (near * near + far * far) / 2.0f;
        const glm::vec2 spread = glm::abs(glm::vec2(m_bend)) * (far * far - near * near) / 2.0f;
        const glm::vec2 reach = (radius + spread) * m_lean;
        const glm::vec2 edge = m_slope * (m_view.HalfHeight > 0 ? 1.0f : std::max(seen.z, 0.0f)) + reach;
        const glm::vec2 place = glm::abs(glm::vec2(seen) + shift);
        if (place.x > edge.x || place.y > edge.y) return std::nullopt;
        return seen.z;
    }

private:
    const View& m_view;
    glm::mat4 m_toView;
    glm::vec4 m_bend;
    glm::vec2 m_slope; // of the picture's edges
    glm::vec2 m_lean;  // from the distance to a leaning plane to the distance across the view
};

uint32_t Bits(const void* pointer) {
    return static_cast<uint32_t>(std::hash<const void*>()(pointer) * 0x9E3779B97F4A7C15ull >> 44);
}

// Farther things have larger numbers; distances are positive, where floats order like integers.
uint32_t DepthBits(float depth) { return std::bit_cast<uint32_t>(std::max(depth, 0.0f)); }

} // namespace

void WorldQueue::Fill(const View& view, float aspect, const glm::vec4& bend,
                      std::span<const DrawItem> items) {
    m_entries.clear();
    m_instances.clear();
    m_runs.clear();
    m_sky = nullptr;

    const Sight sight(view, aspect, bend);
    for (const DrawItem& item : items) {
        if (!item.Material || !(view.Layers >> item.Layer & 1)) continue;
        if (item.Material->Kind == Material::Shader::Sky) m_sky = item.Material;
        if (!item.Mesh || item.Mesh->Triangles().empty()) continue;
        const Pass pass = PassOf(*item.Material);
        const glm::mat3 turn(item.Matrix);
        const float scale = std::sqrt(
            std::max({glm::dot(turn[0], turn[0]), glm::dot(turn[1], turn[1]), glm::dot(turn[2], turn[2])}));
        const Bounds& box = item.Mesh->BoundingBox();
        const glm::vec3 centre(item.Matrix * glm::vec4(box.Center, 1));
        const std::optional<float> depth =
            pass == Pass::Backdrop ? 0 : sight.Find(centre, glm::length(box.Extents) * scale, item.Layer);
        if (!depth) continue;

        const bool isMirrored = glm::determinant(turn) < 0;
        uint64_t order;
        if (pass == Pass::Blended) {
            const auto rank = static_cast<uint16_t>(item.SortingOrder + item.Material->SortingOrder + 0x8000);
            order = uint64_t(rank) << 32 | ~DepthBits(*depth);
        } else {
            // Equal shapes side by side; the nearest first, as it hides pixels of the others.
            const uint64_t state = Bits(item.Material->Texture.get()) ^ (item.Material->IsTwoSided ? 1 : 0);
            order = (state & 0xFFF) << 52 | uint64_t(Bits(item.Mesh)) << 32 | DepthBits(*depth);
        }
        m_entries.push_back({order, static_cast<uint32_t>(&item - items.data()), pass, isMirrored});
    }
    std::sort(m_entries.begin(), m_entries.end(), [](const Entry& a, const Entry& b) {
        return std::tie(a.Stage, a.Order, a.Item) < std::tie(b.Stage, b.Order, b.Item);
    });

    for (const Entry& entry : m_entries) {
        const DrawItem& item = items[entry.Item];
        const Run* last = m_runs.empty() ? nullptr : &m_runs.back();
        if (!last || last->Stage != entry.Stage || last->Shape != item.Mesh ||
            last->IsMirrored != entry.IsMirrored || !IsSameState(*last->Look, *item.Material)) {
            m_runs.push_back({entry.Stage, item.Mesh, item.Material, entry.IsMirrored,
                              static_cast<uint32_t>(m_instances.size()), 0});
        }
        ++m_runs.back().Count;
        m_instances.push_back({{glm::row(item.Matrix, 0), glm::row(item.Matrix, 1), glm::row(item.Matrix, 2)},
                               (item.Tint * item.Material->Tint).ToBytes(),
                               SurfaceOf(item.Material->Kind)});
    }
}

} // namespace platform
