#include "platform/physics/Volume.h"

#include <BulletCollision/CollisionShapes/btBoxShape.h>
#include <BulletCollision/CollisionShapes/btCapsuleShape.h>
#include <BulletCollision/CollisionShapes/btSphereShape.h>
#include <BulletCollision/NarrowPhaseCollision/btGjkEpa2.h>
#include <BulletCollision/NarrowPhaseCollision/btSubSimplexConvexCast.h>
#include <BulletCollision/NarrowPhaseCollision/btVoronoiSimplexSolver.h>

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

bool Overlap(const btConvexShape& a, const btTransform& poseA, const btConvexShape& b,
             const btTransform& poseB) {
    // The distance is measured between the shapes without their collision margins.
    btGjkEpaSolver2::sResults results;
    const btVector3 guess = poseB.getOrigin() - poseA.getOrigin();
    return !btGjkEpaSolver2::Distance(&a, poseA, &b, poseB, guess, results) ||
           results.distance <= a.getMargin() + b.getMargin();
}

std::optional<float> Cast(const btConvexShape& a, const btTransform& from, const btTransform& to,
                          const btConvexShape& b, const btTransform& poseB) {
    btVoronoiSimplexSolver solver;
    btSubsimplexConvexCast cast(&a, &b, &solver);
    btConvexCast::CastResult result;
    if (!cast.calcTimeOfImpact(from, to, poseB, poseB, result)) return std::nullopt;
    return result.m_fraction;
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

bool Volume::Overlaps(const Volume& other) const {
    return WithShape(*this, [&](const btConvexShape& a) {
        return WithShape(other,
                         [&](const btConvexShape& b) { return Overlap(a, PoseOf(*this), b, PoseOf(other)); });
    });
}

std::optional<float> Volume::TimeOfImpact(const glm::vec3& displacement, const Volume& other) const {
    return WithShape(*this, [&](const btConvexShape& a) {
        return WithShape(other, [&](const btConvexShape& b) -> std::optional<float> {
            if (Overlap(a, PoseOf(*this), b, PoseOf(other))) return 0.0f;
            return Cast(a, PoseOf(*this), PoseOf(*this, displacement), b, PoseOf(other));
        });
    });
}

bool Volume::IsHitByRay(const glm::vec3& from, const glm::vec3& displacement) const {
    const Volume point{.Kind = Shape::Sphere, .Center = from};
    return point.TimeOfImpact(displacement, *this).has_value();
}

} // namespace platform
