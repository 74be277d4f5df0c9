#pragma once

#include "core/Platform.h"
#include "platform/interface/Rectangle.h"
#include "platform/objects/Object.h"

namespace platform {
class Camera;
}

namespace Zephrun {

// Helpers for the transforms of objects and the bounds of interface elements.
class TransformUtils {
public:
    static void ResetTransformToIdentity(Object& object);
    static void CopyLocalTransform(Object& transformTo, const Object& transformFrom);
    static void ParentAndRetainLocalTransform(Object& child, Object* parent) {
        child.SetParent(parent, Object::Keep::LocalPose);
    }
    // Returns true if the object or an ancestor has a scale of zero.
    static bool HasZeroScale(const Object& object);

    // Returns true for any ancestor, not only the direct parent. Null counts as an ancestor of every object.
    static bool IsParentOf(const Object* parent, const Object& child) {
        return !parent || (parent != &child && child.IsInSubtreeOf(*parent));
    }
    // These return "root/panel/button" and "root/panel/" respectively.
    static std::string GetSceneHierarchy(const Object& object);
    static std::string GetParentsSceneHierarchy(const Object& object);

    // Returns the union of the local rectangles of the object and its descendants, ignoring their positions.
    // Returns an empty area if the object has no Rectangle.
    static Area CalculateBoundingRect(const Object& object);
    // Returns the bounds of the object's rectangle on the screen, in pixels.
    static Area CalculateScreenRect(const Object& object, const Camera& camera);
};

} // namespace Zephrun
