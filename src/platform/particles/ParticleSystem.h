#pragma once

#include "platform/drawing/Renderer.h"
#include "platform/maths/Curve.h"
#include "platform/maths/NumberRange.h"
#include "platform/objects/Component.h"
#include "platform/world/Model.h"

#include <random>

namespace platform {

// Emits and moves particles, and draws a copy of its model for each. In data it is the kind "particles":
//
//     <particles name="sparks" model="models/particles/star" burst="12" maxParticles="24" spread="180"
//                lifetime="0.3 0.5" speed="3 6" size="0.2 0.3" colors="#FFD54A, #FFFFFF"
//                acceleration="0 -9 0" drag="2" sizeOverLife="0 0.4, 0.2 1, 1 0"/>
//
// An effect with several layers is a system with other systems below it. Particles have their own random
// numbers, so an effect never changes the course of the game. Disabling the system removes its particles.
class ParticleSystem : public Component {
    REFLECTED
public:
    static constexpr int LateOrder = 500; // after everything that moves the emitter

    enum class Space {
        Local, // particles move, turn and scale with the object
        World, // particles stay behind; see `follow`
    };
    // Where particles start. `extents` holds the half sizes of the shape.
    enum class Shape {
        Box,
        Sphere,
        Circle, // on its edge, in the x-z plane; a burst is spaced evenly around it
    };
    enum class Facing {
        Camera,   // the model's x-y plane faces the camera
        Velocity, // the same, with the model's y axis along the particle's path and scaled by `stretch`
        Ground,   // the model's x-y plane lies in the x-z plane of the system's space
        Tumbling, // the model turns around a random axis
    };

    struct Particle {
        glm::vec3 Position; // in the system's space
        glm::vec3 Velocity;
        glm::vec3 Axis;  // for Facing::Tumbling
        float Age;       // from 0 at its birth to 1 at its end
        float AgingRate; // 1 / lifetime
        float Size;      // at its birth
        float Angle;     // in radians
        float Spin;
        Color Tint; // at its birth
    };

    // These three also act on the systems of all descendants.
    // Starts the emission from its beginning and keeps the live particles. A disabled system ignores it.
    void Play();
    // Ends the emission. The live particles run their course.
    void Stop();
    // Removes the live particles.
    void Clear();

    // True while this system emits or has particles.
    bool IsPlaying() const { return m_isEmitting || !m_particles.empty(); }
    bool IsStopped() const { return !IsPlaying(); }
    // True while this system or that of a descendant is playing.
    bool IsAlive() const;
    int ParticleCount() const { return static_cast<int>(m_particles.size()); }

    // For code that draws the particles.
    std::span<const Particle> Particles() const { return m_particles; }
    float SizeOf(const Particle& particle) const;
    Color ColorOf(const Particle& particle) const;
    // Returns all particles as one item, which is valid until the next call. It has no copies if there is
    // nothing to draw.
    DrawItem MakeItem(const View& view);

    static std::span<ParticleSystem* const> AllEnabled();
    // Moves the particles of all systems in world space. Call it when the whole world is moved.
    static void MoveWorld(const glm::mat4& transform);

    // --- Emission ---
    bool playAutomatically = false; // whenever the system is enabled
    float duration = 0;             // seconds of emission, or the length of a loop; 0 with `loop` is endless
    bool loop = false;
    bool prewarm = false; // a loop starts as if it had been running for a lifetime
    float delay = 0;      // seconds between Play() and the emission
    int burst = 0;        // particles at the start, and at the start of each loop
    float rate = 0;       // particles per second
    int maxParticles = 64;
    bool useRealTime = false; // also runs while the game is paused

    // --- A new particle. Directions are in the object's space. ---
    Shape shape = Shape::Box;
    glm::vec3 extents{0};
    glm::vec3 direction{0, 1, 0};
    float spread = 0;         // the largest angle from `direction`, in degrees; 180 is everywhere
    NumberRange speed;        // along that direction
    NumberRange outwardSpeed; // away from the centre of the shape
    glm::vec3 velocity{0};    // added to both
    NumberRange lifetime{1, 1};
    NumberRange size{1, 1};    // scales the model
    NumberRange angle;         // in degrees
    NumberRange spin;          // in degrees per second
    Color startColor;          // multiplies the model's colours
    std::vector<Color> colors; // one of them, picked at random, multiplies `startColor`

    // --- Its life. The curves run from 0 to 1; an empty curve changes nothing. ---
    Space space = Space::Local;
    float follow = 0;          // in world space: the share of the object's movement that particles take over
    glm::vec3 acceleration{0}; // in the system's space
    float drag = 0;            // the rate, per second, at which the velocity decays
    Curve sizeOverLife;
    Curve alphaOverLife;

    // --- Drawing ---
    std::shared_ptr<Model> model; // null: nothing is drawn in the world
    Material::Shader shader = Material::Shader::Unlit;
    bool isTransparent = true; // false for solid debris, which then also hides what is behind it
    Facing facing = Facing::Camera;
    float stretch = 1;
    // Particles shrink on their way from the upper to the lower distance from the camera, so that none covers
    // the view. They keep their size by default.
    NumberRange shrinkDistance;
    int sortingOrder = 0;

protected:
    void OnPrepare() override;
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnLate() override;

private:
    void StartEmission();
    void Simulate(float delta);
    void Advance(float delta, const glm::vec3& moved);
    void Emit(float delta, const glm::vec3& moved);
    void EmitBurst();
    // `turn` is the place on a circle, from 0 to 1. The particle was born `age` seconds ago, `offset` away.
    void AddParticle(float turn, float age, const glm::vec3& offset);
    glm::vec3 PointInShape(float turn);
    glm::vec3 DirectionInCone(const glm::vec3& axis, float degrees);
    float Fraction();
    glm::mat3 AxesOf(const Particle& particle, const glm::vec3& fromCamera, const glm::mat3& spaceAxes,
                     const glm::mat3& cameraAxes) const;

    std::vector<Particle> m_particles;
    std::vector<MeshCopy> m_copies;
    std::minstd_rand m_random;
    bool m_isEmitting = false;
    bool m_isBurstDue = false;
    bool m_isPrewarmDue = false;
    float m_time = 0;                        // within the duration; negative during the delay
    float m_particlesDue = 0;                // the fraction of a particle that the rate has accumulated
    std::optional<glm::vec3> m_lastPosition; // of the object, while a system in world space plays
};

} // namespace platform
