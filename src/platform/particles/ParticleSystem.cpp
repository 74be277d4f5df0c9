/*
 * Simulates particles and decides when new ones are born. In each frame, OnLate() calls
 * Simulate(), which moves and ages the live particles in Advance() and then lets Emit() add new
 * ones. StartEmission() resets the emission's state, which Emit() then carries from frame to
 * frame: the time, the pending burst and the fraction of a particle still due. Enabled systems are
 * listed in a shared state, which MoveWorld() walks, while Play(), Stop() and Clear() walk the
 * object's subtree instead.
 */
#include "platform/particles/ParticleSystem.h"

#include "platform/data/SceneReader.h"
#include "platform/objects/Engine.h"

#include <numbers>

DESCRIBE_ENUM(platform::ParticleSystem::Space, Local, World)
DESCRIBE_ENUM(platform::ParticleSystem::Shape, Box, Sphere, Circle)
DESCRIBE_ENUM(platform::ParticleSystem::Facing, Camera, Velocity, Ground, Tumbling)

namespace platform {

DESCRIBE(ParticleSystem, Component, Play, Stop, Clear, playAutomatically, duration, loop, prewarm, delay,
         burst, rate, maxParticles, useRealTime, shape, extents, direction, spread, speed, outwardSpeed,
         velocity, lifetime, size, angle, spin, startColor, colors, space, follow, acceleration, drag,
         sizeOverLife, alphaOverLife, model, shader, isTransparent, facing, stretch, shrinkDistance,
         sortingOrder)

namespace {

// The variable exists for its initializer, which registers the kind during static initialization.
[[maybe_unused]] const bool isParticlesKind = SceneReader::AddKind({"particles", {&ParticleSystem::s_class}});

constexpr float FullTurn = 2 * std::numbers::pi_v<float>;
constexpr float PrewarmStep = 0.1f;        // seconds; coarse, because nobody sees these steps
constexpr float ShortestLifetime = 0.001f; // avoids a division by zero
constexpr float LongestRealStep = 0.25f;   // seconds

struct ParticleSystems {
    // Starts with enough room that enabling a pooled effect does not allocate.
    ParticleSystems() { Enabled.reserve(1024); }

    // These pointers do not own the systems: OnEnable() adds them and OnDisable() has to remove
    // them.
    std::vector<ParticleSystem*> Enabled;
    // Gives each system a seed of its own in OnCreate().
    std::minstd_rand Seeds;
};

// Unlike Object::GetAllInSubtree, this does not allocate.
void ForEachParticleSystem(const Object& root, const auto& act) {
    if (ParticleSystem* system = root.Get<ParticleSystem>()) act(*system);
    for (const auto& child : root.Children()) ForEachParticleSystem(*child, act);
}

glm::vec3 NormalizeOr(const glm::vec3& vector, const glm::vec3& fallback) {
    const float length = glm::length(vector);
    // A vector of almost no length has no direction, and dividing by its length would give invalid
    // numbers.
    return length > 1e-6f ? vector / length : fallback;
}

} // namespace

void ParticleSystem::Play() {
    ForEachParticleSystem(Owner(), [](ParticleSystem& system) { system.StartEmission(); });
}

void ParticleSystem::Stop() {
    ForEachParticleSystem(Owner(), [](ParticleSystem& system) { system.m_isEmitting = false; });
}

void ParticleSystem::Clear() {
    // The emission is left as it is, so a system that is emitting goes on to fill up again.
    ForEachParticleSystem(Owner(), [](ParticleSystem& system) { system.m_particles.clear(); });
}

bool ParticleSystem::IsAlive() const {
    bool isAlive = false;
    ForEachParticleSystem(Owner(), [&](const ParticleSystem& system) { isAlive |= system.IsPlaying(); });
    return isAlive;
}

std::span<ParticleSystem* const> ParticleSystem::AllEnabled() {
    return Engine::State<ParticleSystems>().Enabled;
}

void ParticleSystem::MoveWorld(const glm::mat4& transform) {
    for (ParticleSystem* system : AllEnabled()) {
        if (system->space != Space::World) continue;
        // The remembered position moves too. Otherwise the next Simulate() would take the shift
        // for movement of the object and spread new particles along it.
        if (system->m_lastPosition)
            system->m_lastPosition = transform * glm::vec4(*system->m_lastPosition, 1);
        for (Particle& particle : system->m_particles) {
            particle.Position = transform * glm::vec4(particle.Position, 1);
            // The 3x3 part leaves out the translation, which must not change a velocity.
            particle.Velocity = glm::mat3(transform) * particle.Velocity;
        }
    }
}

void ParticleSystem::OnPrepare() {
    Component::OnPrepare();
    const auto capacity = static_cast<std::size_t>(std::max(maxParticles, 0));
    m_particles.reserve(capacity);
    if (!model) return;
    m_copies.reserve(capacity);
    model->Geometry(); // builds it
}

void ParticleSystem::OnCreate() {
    Component::OnCreate();
    // If the object was prepared earlier, the buffers are already large enough and this reserves
    // nothing more.
    OnPrepare();
    // Without the mask, each system would get the previous system's sequence, shifted by one number.
    m_random.seed(Engine::State<ParticleSystems>().Seeds() ^ 0x2545F491);
}

void ParticleSystem::OnEnable() {
    Component::OnEnable();
    Engine::State<ParticleSystems>().Enabled.push_back(this);
    if (playAutomatically) StartEmission();
}

void ParticleSystem::OnDisable() {
    Component::OnDisable();
    std::erase(Engine::State<ParticleSystems>().Enabled, this);
    m_isEmitting = false;
    m_particles.clear();
}

void ParticleSystem::OnLate() {
    Component::OnLate();
    if (!IsPlaying()) return;
    // The flag is cleared at once, so this happens once per start. With a longest lifetime of 2
    // seconds, it runs about 20 steps within this frame.
    if (std::exchange(m_isPrewarmDue, false)) {
        for (float time = 0; time < lifetime.High; time += PrewarmStep) Simulate(PrewarmStep);
    }
    // Like game time, real time is capped, so that a slow frame does not end all particles at once.
    Simulate(useRealTime ? std::min(Time::UnscaledDelta(), LongestRealStep) : Time::Delta());
}

// Nothing is emitted before OnLate(), so the caller may still place the object.
void ParticleSystem::StartEmission() {
    // Unlike IsActiveAndEnabled(), this already holds while the OnCreate() hooks of a new tree run.
    if (!IsEnabled() || !Owner().IsActiveInHierarchy()) return;
    // An effect that is reused elsewhere must not spread its first particles along the way from
    // its old place. While particles are alive, the position is kept, because they may still have
    // to follow the object.
    if (m_particles.empty()) m_lastPosition.reset();
    // Prewarming with live particles would age them by a whole lifetime at once.
    m_isPrewarmDue = prewarm && loop && m_particles.empty();
    m_isEmitting = true;
    m_isBurstDue = true;
    // With a delay of 2 the time starts at -2, and Emit() creates nothing until it reaches 0.
    m_time = -delay;
    m_particlesDue = 0;
}

void ParticleSystem::Simulate(float delta) {
    glm::vec3 moved(0);
    if (space == Space::World) {
        const glm::vec3 position = Owner().Position();
        // The first step has no earlier position and so counts as no movement.
        moved = position - m_lastPosition.value_or(position);
        m_lastPosition = position;
    }
    // Moving comes before emitting, because AddParticle() already accounts for the part of the
    // frame that a new particle has lived.
    Advance(delta, moved);
    if (m_isEmitting) Emit(delta, moved);
}

void ParticleSystem::Advance(float delta, const glm::vec3& moved) {
    // Exponential decay does not depend on the frame rate: two half steps multiply to the same
    // factor as one whole step.
    const float damping = std::exp(-drag * delta);
    const glm::vec3 carried = moved * follow;
    for (Particle& particle : m_particles) {
        particle.Age += particle.AgingRate * delta;
        particle.Velocity = (particle.Velocity + acceleration * delta) * damping;
        particle.Position += particle.Velocity * delta + carried;
        particle.Angle += particle.Spin * delta;
    }
    // The order is kept, because overlapping particles would flicker if they changed places.
    std::erase_if(m_particles, [](const Particle& particle) { return particle.Age >= 1; });
}

void ParticleSystem::Emit(float delta, const glm::vec3& moved) {
    // Time within the delay earns no particles. From -0.25 with a delta of 0.5, only 0.25 seconds
    // count, which at a rate of 8 makes 2 particles.
    const float from = std::max(m_time, 0.0f);
    m_time += delta;
    if (m_time < 0) return;
    if (std::exchange(m_isBurstDue, false)) EmitBurst();

    // Without a loop, the time past the end of the duration is cut off. With one, it belongs to
    // the next round and counts.
    m_particlesDue += rate * ((loop ? m_time : std::min(m_time, duration)) - from);
    const float count = std::floor(m_particlesDue);
    m_particlesDue -= count;
    // The births are spread over the frame and over the object's path, so that a trail has no clumps. Only
    // the newest have room, so even an absurd rate costs little.
    for (int later = static_cast<int>(std::min<double>(count, maxParticles)) - 1; later >= 0; --later) {
        // With 4 births, they lie 0.75, 0.5, 0.25 and 0 of the frame back, oldest first.
        const float ago = static_cast<float>(later) / count;
        // The object was `ago` of its movement further back at the birth, but the particle has
        // since taken over the share `follow` of that way. With `follow` at 1 the two cancel out.
        AddParticle(Fraction(), ago * delta, moved * (-ago * (1 - follow)));
    }

    if (m_time < duration) return;
    m_isEmitting = loop;
    // An endless loop with a duration of 0 gets here in each frame, so its burst must not become
    // due again.
    m_isBurstDue = duration > 0;
    // The overshoot is carried over: with a duration of 2, a time of 2.25 goes on at 0.25, so
    // loops do not drift.
    m_time = duration > 0 ? std::fmod(m_time, duration) : 0;
}

void ParticleSystem::EmitBurst() {
    // A random start turns the whole pattern, while the spacing stays even: a burst of 4 is a
    // quarter turn apart.
    const float firstTurn = Fraction();
    for (int i = 0; i < std::min(burst, maxParticles); ++i)
        AddParticle(firstTurn + static_cast<float>(i) / static_cast<float>(burst), 0, glm::vec3(0));
}

void ParticleSystem::AddParticle(float turn, float age, const glm::vec3& offset) {
    if (ParticleCount() >= maxParticles) return;
    const glm::vec3 up(0, 1, 0);
    const glm::vec3 point = PointInShape(turn);
    Particle& particle = m_particles.emplace_back();
    particle.Position = point * extents;
    particle.Velocity = DirectionInCone(NormalizeOr(direction, up), spread);
    particle.Velocity *= speed.At(Fraction());
    // The position is still relative to the centre here, so it gives the outward direction. If the
    // extents are 0, the unscaled point stands in, so that particles starting at one spot still
    // fly apart.
    particle.Velocity +=
        velocity + NormalizeOr(particle.Position, NormalizeOr(point, up)) * outwardSpeed.At(Fraction());
    if (space == Space::World) {
        // The offset is added after the conversion, because it is already in world space.
        particle.Position = Owner().PointToWorld(particle.Position) + offset;
        particle.Velocity = Owner().DirectionToWorld(particle.Velocity);
    }
    // Catches up on the movement since the birth.
    particle.Position += particle.Velocity * age;
    particle.Axis = facing == Facing::Tumbling ? DirectionInCone(up, 180) : up;
    particle.AgingRate = 1 / std::max(lifetime.At(Fraction()), ShortestLifetime);
    // Age is a share of the lifetime: 0.5 seconds of a lifetime of 2 are 0.25.
    particle.Age = age * particle.AgingRate;
    particle.Size = size.At(Fraction());
    particle.Angle = glm::radians(angle.At(Fraction()));
    particle.Spin = glm::radians(spin.At(Fraction()));
    particle.Tint = colors.empty() ? startColor : startColor * colors[m_random() % colors.size()];
    if (particle.Age >= 1) m_particles.pop_back(); // its whole life fell within a long frame
}

// Returns a point of the shape with the extents 1.
glm::vec3 ParticleSystem::PointInShape(float turn) {
    // Only the circle uses `turn`; the other shapes draw their own random numbers.
    if (shape == Shape::Circle) return {std::cos(turn * FullTurn), 0, std::sin(turn * FullTurn)};
    if (shape == Shape::Box) return glm::vec3{Fraction(), Fraction(), Fraction()} * 2.0f - 1.0f;
    // The inner half of the radius holds an eighth of the volume, so a fraction of 0.125 has to
    // give 0.5.
    const float radius = std::cbrt(Fraction()); // fills the volume evenly
    return DirectionInCone({0, 1, 0}, 180) * radius;
}

glm::vec3 ParticleSystem::DirectionInCone(const glm::vec3& axis, float degrees) {
    if (degrees <= 0) return axis;
    // Drawing the cosine evenly, not the angle, spreads directions evenly over the sphere's
    // surface. At 180 degrees it runs from 1 to -1.
    const float along = std::lerp(1.0f, std::cos(glm::radians(degrees)), Fraction());
    const float around = Fraction() * FullTurn;
    // An axis along z has no cross product with z, so x is used instead.
    const glm::vec3 side = NormalizeOr(glm::cross(axis, glm::vec3(0, 0, 1)), {1, 0, 0});
    const glm::vec3 across = side * std::cos(around) + glm::cross(axis, side) * std::sin(around);
    // The root makes the result a unit vector, provided that the axis is one.
    return axis * along + across * std::sqrt(1 - along * along);
}

float ParticleSystem::Fraction() {
    // The generator does not return 0, so the result is above 0 and at most 1.
    return static_cast<float>(m_random()) / static_cast<float>(std::minstd_rand::max());
}

} // namespace platform
