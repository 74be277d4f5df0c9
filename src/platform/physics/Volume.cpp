#include "platform/physics/Volume.h"

#include <BulletCollision/CollisionShapes/btBoxShape.h>
#include <BulletCollision/CollisionShapes/btCapsuleShape.h>
#include <BulletCollision/CollisionShapes/btSphereShape.h>
#include <BulletCollision/NarrowPhaseCollision/btGjkEpa2.h>

namespace platform {
namespace {

btVector3 ToBullet(const glm::vec3& v) { return {v.x, v.y, v.z}; }

btTransform PoseOf(const Volume& volume, const glm::vec3& displacement = glm::vec3(0)) {
    const glm::quat& r = volume.Rotation;
    return btTransform(btQuaternion(r.x, r.y, r.z, r.w), ToBullet(volume.Center + displacement));
}

// Bullet's shapes are cheap to construct, and only pairs with overlapping bounds get here, so
// they are not cached.
template <class Use>
auto WithShape(const Volume& volume, const Use& use) {
    if (volume.Kind == Volume::Shape::Box) return use(btBoxShape(ToBullet(volume.HalfSize)));
    if (volume.Kind == Volume::Shape::Sphere) return use(btSphereShape(volume.Radius));
    return use(btCapsuleShape(volume.Radius, volume.HalfLength * 2));
}

struct Gap {
    float Width;
    btVector3 Direction; // from the first shape to the second
};

// Returns nothing if the shapes touch.
std::optional<Gap> FindGap(const btConvexShape& a, const btTransform& poseA, const btConvexShape& b,
                           const btTransform& poseB) {
    // A sweep approaches the contact in ever smaller steps, so it needs a width at which to end.
    constexpr float touching = 0.0005f;
    // Bullet measures the distance between the shapes without their collision margins.
    btGjkEpaSolver2::sResults results;
    const btVector3 guess = poseB.getOrigin() - poseA.getOrigin();
    if (!btGjkEpaSolver2::Distance(&a, poseA, &b, poseB, guess, results)) return std::nullopt;
    const float width = results.distance - a.getMargin() - b.getMargin();
    if (width < touching) return std::nullopt;
    return Gap{width, poseA.getBasis() * -results.normal};
}

} // namespace

Aabb Volume::Bounds() const {
    const glm::mat3 axes = glm::mat3_cast(Rotation);
    glm::vec3 extents(Radius);
    if (Kind == Shape::Box) {
        extents =
            glm::abs(axes[0]) * HalfSize.x + glm::abs(axes[1]) * HalfSize.y + glm::abs(axes[2]) * HalfSize.z;
    } else if (Kind == Shape::Capsule) {
        extents += glm::abs(axes[1]) * HalfLength;
    }
    return {Center - extents, Center + extents};
}

bool Volume::Overlaps(const Volume& other) const { return TimeOfImpact(glm::vec3(0), other).has_value(); }

// Bullet's own sweeps also report shapes that are passed at a small distance, and miss some that are hit.
std::optional<float> Volume::TimeOfImpact(const glm::vec3& displacement, const Volume& other) const {
    return WithShape(*this, [&](const btConvexShape& a) {
        return WithShape(other, [&](const btConvexShape& b) -> std::optional<float> {
            float when = 0;
            while (when <= 1) {
                const std::optional<Gap> gap =
                    FindGap(a, PoseOf(*this, displacement * when), b, PoseOf(other));
                if (!gap) return when;
                // Nothing touches before the movement has crossed the gap at its narrowest place.
                const float approach = gap->Direction.dot(ToBullet(displacement));
                if (approach <= 0) return std::nullopt;
                const float next = when + gap->Width / approach;
                if (next == when) return when; // a very long sweep has no smaller step
                when = next;
            }
            return std::nullopt;
        });
    });
}

bool Volume::IsHitByRay(const glm::vec3& from, const glm::vec3& displacement) const {
    const Volume point{.Kind = Shape::Sphere, .Center = from};
    return point.TimeOfImpact(displacement, *this).has_value();
}

} // namespace platform
