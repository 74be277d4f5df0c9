#include "platform/drawing/driver/WorldQueue.h"

#include <bit>

#include <glm/gtc/matrix_access.hpp>

namespace platform {
namespace {

constexpr float NeverCulled = 1e9f; // as a bounding radius
// An item fades away over this distance in front of the subject, or over a longer one if it hides less than
// this height.
constexpr float FadeDistance = 1.2f;
constexpr float FadeHeight = 0.3f;

std::array<uint8_t, 4> SurfaceOf(Material::Shader shader) {
    switch (shader) {
    case Material::Shader::Lit:
        return {255, 255, 0, 0};
    case Material::Shader::Glow:
        return {0, 255, 255, 255};
    case Material::Shader::Backdrop:
        return {0, 0, 0, 0};
    default:
        return {0, 255, 0, 0};
    }
}

// Returns true if two materials can share a draw call. Tints are per instance; the rest is GPU state.
bool IsSameState(const Material& a, const Material& b) {
    if (&a == &b) return true;
    return a.Texture == b.Texture && a.IsTwoSided == b.IsTwoSided && a.Values.IsEmpty() && b.Values.IsEmpty();
}

// The view frustum, for culling bounding spheres. It allows for the world bend.
class Frustum {
public:
    Frustum(const View& view, float aspect, const glm::vec4& bend)
        : m_view(view), m_toView(view.WorldToView()), m_bend(bend) {
        const float height =
            view.HalfHeight > 0 ? view.HalfHeight : std::tan(glm::radians(view.FieldOfView) / 2);
        m_slope = {height * aspect, height};
        m_planeScale = view.HalfHeight > 0 ? glm::vec2(1) : glm::sqrt(1.0f + m_slope * m_slope);
    }

    // Returns the view depth of the sphere's centre, or nothing if the sphere is outside the frustum.
    std::optional<float> VisibleDepth(glm::vec3 center, float radius, int layer) const {
        glm::vec3 inView(m_toView * glm::vec4(center, 1));
        const float limit =
            m_view.CullDistances[layer] > 0 ? std::min(m_view.CullDistances[layer], m_view.Far) : m_view.Far;
        if (inView.z + radius < m_view.Near || inView.z - radius > limit) return std::nullopt;
        if (!(radius < NeverCulled)) return std::max(inView.z, 0.0f);
        // The bend shifts the sphere, and shifts its far side more than its near side.
        const float near = std::max(inView.z - radius, 0.0f) * m_bend.z;
        const float far = std::max(inView.z + radius, 0.0f) * m_bend.z;
        const glm::vec2 shift = glm::vec2(m_bend) * (near * near + far * far) / 2.0f;
        const glm::vec2 spread = glm::abs(glm::vec2(m_bend)) * (far * far - near * near) / 2.0f;
        const glm::vec2 reach = (radius + spread) * m_planeScale;
        const glm::vec2 edge = m_slope * (m_view.HalfHeight > 0 ? 1.0f : std::max(inView.z, 0.0f)) + reach;
        const glm::vec2 offset = glm::abs(glm::vec2(inView) + shift);
        if (offset.x > edge.x || offset.y > edge.y) return std::nullopt;
        return inView.z;
    }

private:
    const View& m_view;
    glm::mat4 m_toView;
    glm::vec4 m_bend;
    glm::vec2 m_slope;      // of the side planes
    glm::vec2 m_planeScale; // converts a distance from a side plane to a distance across the view
};

// The bounding box of an item in the world.
struct WorldBox {
    glm::vec3 Center;
    glm::mat3 HalfSides;

    // How far the box extends from its centre in a direction.
    float Reach(const glm::vec3& direction) const {
        const glm::vec3 sides = glm::abs(direction * HalfSides);
        return sides.x + sides.y + sides.z;
    }
    float Top() const { return Center.y + Reach({0, 1, 0}); }
    float Bottom() const { return Center.y - Reach({0, 1, 0}); }
};

// Returns how much remains, from 1 to 0, of an item that comes between the camera and the view's subject. The
// camera looks down, so only what reaches into the height between the two can hide the subject.
float FindPresence(const View& view, const WorldBox& box) {
    const glm::vec3 right = view.Rotation * glm::vec3(1, 0, 0);
    const glm::vec3 forward = glm::normalize(glm::cross(right, glm::vec3(0, 1, 0)));
    const float passed = glm::dot(view.Subject - box.Center, forward) - box.Reach(forward);
    const float overlap = std::min(box.Top() - view.Subject.y, view.Position.y - box.Bottom());
    const float height = std::clamp(overlap / FadeHeight, 0.0f, 1.0f);
    return 1 - std::clamp(passed * height / FadeDistance, 0.0f, 1.0f);
}

uint32_t PointerHash(const void* pointer) {
    return static_cast<uint32_t>(std::hash<const void*>()(pointer) * 0x9E3779B97F4A7C15ull >> 44);
}

// Non-negative floats sort like their bit patterns, so a greater depth gives a greater key.
uint32_t DepthBits(float depth) { return std::bit_cast<uint32_t>(std::max(depth, 0.0f)); }

} // namespace

WorldQueue::Pass WorldQueue::PassOf(const Material& material) {
    if (material.Kind == Material::Shader::Backdrop) return Pass::Backdrop;
    const bool isBlended = material.IsTransparent || material.Kind == Material::Shader::Glow;
    return isBlended ? Pass::Blended : Pass::Opaque;
}

void WorldQueue::Fill(const View& view, float aspect, const glm::vec4& bend, float fogStart,
                      std::span<const DrawItem> items) {
    m_entries.clear();
    m_instances.clear();
    m_batches.clear();
    m_sky = nullptr;

    const Frustum frustum(view, aspect, bend);
    for (const DrawItem& item : items) {
        if (!item.Material || !(view.Layers >> item.Layer & 1)) continue;
        if (item.Material->Kind == Material::Shader::Sky) m_sky = item.Material;
        if (!item.Mesh || item.Mesh->Triangles().empty()) continue;
        Pass pass = PassOf(*item.Material);
        const glm::mat3 basis(item.Matrix);
        const float scale = std::sqrt(std::max(
            {glm::dot(basis[0], basis[0]), glm::dot(basis[1], basis[1]), glm::dot(basis[2], basis[2])}));
        const Bounds& box = item.Mesh->BoundingBox();
        const glm::vec3 center(item.Matrix * glm::vec4(box.Center, 1));
        const float radius = item.Copies.empty() ? glm::length(box.Extents) * scale : NeverCulled;
        const std::optional<float> depth =
            pass == Pass::Backdrop ? 0 : frustum.VisibleDepth(center, radius, item.Layer);
        if (!depth) continue;

        bool isHazy = false;
        float presence = 1;
        const bool canBeHazy = view.HazyLayers >> item.Layer & 1;
        const bool canFade = view.FadingLayers >> item.Layer & 1;
        if (item.Copies.empty() && (canBeHazy || canFade)) {
            const WorldBox bounds{
                center, {basis[0] * box.Extents.x, basis[1] * box.Extents.y, basis[2] * box.Extents.z}};
            isHazy = canBeHazy && bounds.Top() > view.Position.y && *depth + radius > fogStart;
            if (canFade) presence = FindPresence(view, bounds);
            if (presence == 0) continue;
            if (pass == Pass::Opaque && presence < 1)
                pass = Pass::Blended;
            else if (pass == Pass::Opaque && isHazy)
                pass = Pass::Hazy;
        }

        const bool isMirrored = glm::determinant(basis) < 0;
        uint64_t key;
        if (pass == Pass::Blended || pass == Pass::Hazy) {
            const auto rank = static_cast<uint16_t>(item.SortingOrder + item.Material->SortingOrder + 0x8000);
            key = uint64_t(rank) << 32 | ~DepthBits(*depth);
        } else {
            // Groups what can share a draw call, and sorts each group front to back to reduce overdraw.
            const uint64_t state =
                PointerHash(item.Material->Texture.get()) ^ (item.Material->IsTwoSided ? 1 : 0);
            key = (state & 0xFFF) << 52 | uint64_t(PointerHash(item.Mesh)) << 32 |
                  uint64_t(isMirrored) << 31 | DepthBits(*depth);
        }
        m_entries.push_back(
            {key, static_cast<uint32_t>(&item - items.data()), pass, isMirrored, isHazy, presence});
    }
    std::sort(m_entries.begin(), m_entries.end(), [](const Entry& a, const Entry& b) {
        return std::tie(a.RenderPass, a.SortKey, a.Item) < std::tie(b.RenderPass, b.SortKey, b.Item);
    });

    for (const Entry& entry : m_entries) {
        const DrawItem& item = items[entry.Item];
        const Batch* last = m_batches.empty() ? nullptr : &m_batches.back();
        if (!last || last->RenderPass != entry.RenderPass || last->Mesh != item.Mesh ||
            last->IsMirrored != entry.IsMirrored || !IsSameState(*last->Material, *item.Material)) {
            m_batches.push_back({entry.RenderPass, item.Mesh, item.Material, entry.IsMirrored,
                                 static_cast<uint32_t>(m_instances.size()), 0});
        }
        AddInstances(item, entry);
        m_batches.back().Count = static_cast<uint32_t>(m_instances.size()) - m_batches.back().First;
    }
}

void WorldQueue::AddInstances(const DrawItem& item, const Entry& entry) {
    std::array<uint8_t, 4> surface = SurfaceOf(item.Material->Kind);
    for (const MeshCopy& copy : item.Copies) m_instances.push_back({copy.Rows, copy.Tint, surface});
    if (!item.Copies.empty()) return;
    if (entry.IsHazy) surface[2] = 255;
    Color tint = item.Tint * item.Material->Tint;
    tint.A *= entry.Presence;
    m_instances.push_back({{glm::row(item.Matrix, 0), glm::row(item.Matrix, 1), glm::row(item.Matrix, 2)},
                           tint.ToBytes(),
                           surface});
}

} // namespace platform
