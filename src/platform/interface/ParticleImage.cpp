/*
 * Turns the live particles of a ParticleSystem into textured quads for the canvas. OnLate first
 * ties the system to the element's rectangle. Quads then gets the picture once from Image and
 * copies its vertices for each particle, turned, scaled and tinted.
 */
#include "platform/interface/ParticleImage.h"

#include "platform/interface/Rectangle.h"
#include "platform/objects/Object.h"
#include "platform/particles/ParticleSystem.h"

namespace platform {

DESCRIBE(ParticleImage, Image)

namespace {

// Returns where the picture's x and y axes point on the page.
glm::mat2 AxesOnPage(const ParticleSystem& system, const ParticleSystem::Particle& particle) {
    // Dropping the third dimension flattens the turned picture onto the page: after 60 degrees
    // about the y axis it is half as wide.
    if (system.facing == ParticleSystem::Facing::Tumbling)
        return glm::mat2(glm::mat3_cast(glm::angleAxis(particle.Angle, particle.Axis)));
    const glm::vec2 velocity = particle.Velocity;
    // A particle at rest has no direction to normalise, so it falls through to its angle.
    if (system.facing == ParticleSystem::Facing::Velocity && velocity != glm::vec2(0)) {
        const glm::vec2 up = glm::normalize(velocity);
        // The picture's top points along the movement, and only that axis is stretched. For a
        // particle moving right, `up` is (1, 0) and the picture's x axis points down, (0, -1).
        return {{up.y, -up.x}, up * system.stretch};
    }
    const float cosine = std::cos(particle.Angle), sine = std::sin(particle.Angle);
    return {{cosine, sine}, {-sine, cosine}};
}

} // namespace

void ParticleImage::OnLate() {
    auto* system = Get<ParticleSystem>();
    const auto* rectangle = Get<Rectangle>();
    if (!system || !rectangle) return;
    system->extents = {rectangle->Size() / 2.0f, 0};
    system->space = ParticleSystem::Space::Local;
    system->useRealTime = true;
}

const InterfaceQuads& ParticleImage::Quads(const glm::vec2& size, float pixelsPerUnit, bool& hasChanged) {
    // Counts as a change even if no particle is left, so that the last ones disappear from the
    // page.
    hasChanged |= !m_particleQuads.Vertices.empty();
    m_particleQuads.Vertices.clear();
    const auto* system = Get<ParticleSystem>();
    if (!system || system->size.High <= 0) return m_particleQuads;

    // The picture is rasterised once, for the largest particle.
    const float width = system->size.High;
    const glm::vec2 pictureSize(width, sprite ? width * sprite->Size().y / sprite->Size().x : width);
    const InterfaceQuads& picture = Image::Quads(pictureSize, pixelsPerUnit, hasChanged);
    m_particleQuads.Texture = picture.Texture;
    m_particleQuads.Vertices.reserve(picture.Vertices.size() * std::max(system->maxParticles, 0));

    for (const ParticleSystem::Particle& particle : system->Particles()) {
        // With a largest size of 24, a particle of size 18 gets the scale 0.75.
        const glm::mat2 axes = AxesOnPage(*system, particle) * (system->SizeOf(particle) / width);
        // Particle positions are relative to the rectangle's centre, vertices to its corner.
        const glm::vec2 center = size / 2.0f + glm::vec2(particle.Position);
        const Color tint = system->ColorOf(particle);
        for (InterfaceVertex vertex : picture.Vertices) {
            vertex.Position = center + axes * (vertex.Position - pictureSize / 2.0f);
            vertex.Tint = tint;
            m_particleQuads.Vertices.push_back(vertex);
        }
    }
    hasChanged |= !m_particleQuads.Vertices.empty();
    return m_particleQuads;
}

} // namespace platform
