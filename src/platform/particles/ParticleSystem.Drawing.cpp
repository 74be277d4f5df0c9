/*
 * Turns the live particles into one draw item that holds a transform and a colour for each copy of
 * the model. MakeItem() walks the particles, gets the size and colour from the curves and the
 * orientation from AxesOf(), and refills m_copies with the results. All of this happens in world
 * space, whichever space the particles are simulated in.
 */
#include "platform/particles/ParticleSystem.h"

#include "platform/objects/Object.h"
#include "platform/world/SharedMaterial.h"

namespace platform {
namespace {

// Turns the x and y axes around the z axis.
glm::mat3 RollAxes(const glm::mat3& axes, float radians) {
    if (radians == 0) return axes;
    const float cosine = std::cos(radians);
    const float sine = std::sin(radians);
    // At 90 degrees the new x is the old y, and the new y is the old x negated.
    return {axes[0] * cosine + axes[1] * sine, axes[1] * cosine - axes[0] * sine, axes[2]};
}

// Points y along the path and turns the x-y plane towards the camera, as far as that allows.
std::optional<glm::mat3> AxesAlongPath(const glm::vec3& path, const glm::vec3& fromCamera, float stretch) {
    const glm::vec3 side = glm::cross(path, fromCamera);
    // The cross product vanishes if the particle stands still or moves straight towards or away
    // from the camera. Normalizing it would then divide by zero, so the caller has to supply other
    // axes.
    if (glm::dot(side, side) < 1e-12f) return std::nullopt;
    const glm::vec3 x = glm::normalize(side);
    const glm::vec3 y = glm::normalize(path);
    return glm::mat3(x, y * stretch, glm::cross(x, y));
}

float ShareOfSize(const NumberRange& shrinkDistance, const glm::vec3& fromCamera) {
    if (shrinkDistance.High == 0) return 1;
    const float range = shrinkDistance.High - shrinkDistance.Low;
    // With a range of 1 to 3, a particle at distance 2 has half its size, and one at distance 1 or
    // nearer has none.
    return glm::clamp((glm::length(fromCamera) - shrinkDistance.Low) / range, 0.0f, 1.0f);
}

} // namespace

float ParticleSystem::SizeOf(const Particle& particle) const {
    return sizeOverLife.IsEmpty() ? particle.Size : particle.Size * sizeOverLife.At(particle.Age);
}

Color ParticleSystem::ColorOf(const Particle& particle) const {
    if (alphaOverLife.IsEmpty()) return particle.Tint;
    // The curve scales the tint's own alpha: 0.8 at a curve value of 0.5 gives 0.4.
    return particle.Tint.WithAlpha(particle.Tint.A * alphaOverLife.At(particle.Age));
}

DrawItem ParticleSystem::MakeItem(const View& view) {
    if (!model || m_particles.empty()) return {};
    const bool isLocal = space == Space::Local;
    // Particles in world space already have world positions, so the object's matrix must not be
    // applied to them again.
    const glm::mat4 toWorld = isLocal ? Owner().ToWorld() : glm::mat4(1);
    const glm::mat3 spaceAxes = isLocal ? glm::mat3_cast(Owner().Rotation()) : glm::mat3(1);
    const glm::mat3 cameraAxes = glm::mat3_cast(view.Rotation);
    // The length of the x axis serves as the scale for all three axes. It is 1 in world space.
    const float scale = glm::length(toWorld[0]);

    m_copies.clear();
    for (const Particle& particle : m_particles) {
        const glm::vec3 position = toWorld * glm::vec4(particle.Position, 1);
        const glm::vec3 fromCamera = position - view.Position;
        const float size = SizeOf(particle) * scale * ShareOfSize(shrinkDistance, fromCamera);
        const glm::mat3 axes = AxesOf(particle, fromCamera, spaceAxes, cameraAxes) * size;
        // glm stores columns, while a copy takes three rows, each with the position's component at
        // its end.
        const auto row = [&](int i) { return glm::vec4(axes[0][i], axes[1][i], axes[2][i], position[i]); };
        m_copies.push_back({{row(0), row(1), row(2)}, ColorOf(particle).ToBytes()});
    }
    return {.Mesh = &model->Geometry(),
            .Material = &SharedMaterial(shader, isTransparent, true),
            .Matrix = Owner().ToWorld(),
            .Layer = Owner().Layer(),
            .SortingOrder = sortingOrder,
            .Copies = m_copies};
}

glm::mat3 ParticleSystem::AxesOf(const Particle& particle, const glm::vec3& fromCamera,
                                 const glm::mat3& spaceAxes, const glm::mat3& cameraAxes) const {
    switch (facing) {
    case Facing::Velocity:
        // The velocity is rotated into the world first, because `fromCamera` is a world vector.
        return AxesAlongPath(spaceAxes * particle.Velocity, fromCamera, stretch).value_or(cameraAxes);
    case Facing::Ground:
        // The model's y axis goes to the space's z axis and its z axis to minus y, which keeps the
        // axes right-handed.
        return RollAxes({spaceAxes[0], spaceAxes[2], -spaceAxes[1]}, particle.Angle);
    case Facing::Tumbling:
        return spaceAxes * glm::mat3_cast(glm::angleAxis(particle.Angle, particle.Axis));
    default:
        return RollAxes(cameraAxes, particle.Angle);
    }
}

} // namespace platform
