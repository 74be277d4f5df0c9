/*
 * Resets, copies and tests local transforms, and computes rectangles that enclose interface
 * elements. Both rectangle functions start from a real area or point and widen it with
 * componentwise minima and maxima.
 */
#include "core/objects/TransformUtils.h"

#include "core/objects/ObjectUtils.h"
#include "platform/world/Camera.h"

namespace Zephrun {

void TransformUtils::ResetTransformToIdentity(Object& object) {
    object.SetLocalPosition(glm::vec3(0));
    // The glm constructor takes w first, so this is the identity rotation.
    object.SetLocalRotation(glm::quat(1, 0, 0, 0));
    object.SetLocalScale(glm::vec3(1));
}

void TransformUtils::CopyLocalTransform(Object& transformTo, const Object& transformFrom) {
    transformTo.SetLocalPosition(transformFrom.LocalPosition());
    transformTo.SetLocalRotation(transformFrom.LocalRotation());
    transformTo.SetLocalScale(transformFrom.LocalScale());
}

bool TransformUtils::HasZeroScale(const Object& object) {
    const glm::vec3& scale = object.LocalScale();
    // The squared length is compared, so the limit is a length of 0.00001. One zero axis is not
    // enough: (0, 1, 1) gives 2.
    if (glm::dot(scale, scale) < 1e-10f) return true;
    return object.Parent() && HasZeroScale(*object.Parent());
}

std::string TransformUtils::GetSceneHierarchy(const Object& object) {
    return ObjectUtils::GetGameObjectPath(object);
}

std::string TransformUtils::GetParentsSceneHierarchy(const Object& object) {
    return object.Parent() ? GetSceneHierarchy(*object.Parent()) + "/" : std::string();
}

Area TransformUtils::CalculateBoundingRect(const Object& object) {
    const auto* own = object.Get<Rectangle>();
    if (!own) return {};
    Area bounds = own->LocalArea();
    for (const Rectangle* rectangle : object.GetAllInSubtree<Rectangle>(Object::Include::Inactive)) {
        const Area area = rectangle->LocalArea();
        bounds = {glm::min(bounds.Min, area.Min), glm::max(bounds.Max, area.Max)};
    }
    return bounds;
}

Area TransformUtils::CalculateScreenRect(const Object& object, const Camera& camera) {
    const auto* own = object.Get<Rectangle>();
    if (!own) return {};
    const glm::vec2 first(camera.WorldToScreen(own->WorldCorners()[0]));
    // Starting at a corner rather than at an empty area keeps pixel (0, 0) out of the bounds.
    // Every corner is then included, because a rotated rectangle may have its extremes at any of
    // them.
    Area bounds{first, first};
    for (const glm::vec3& corner : own->WorldCorners()) {
        const glm::vec2 pixel(camera.WorldToScreen(corner));
        bounds = {glm::min(bounds.Min, pixel), glm::max(bounds.Max, pixel)};
    }
    return bounds;
}

} // namespace Zephrun
