#pragma once

#include "core/Platform.h"
#include "platform/interface/Rectangle.h"
#include "platform/objects/Object.h"

namespace platform {
class Camera;
}

namespace Zephrun {

// Poses of objects, and the rooms that elements of the interface take.
class TransformUtils {
public:
    static void ResetTransformToIdentity(Object& object);
    static void CopyLocalTransform(Object& transformTo, const Object& transformFrom);
    static void ParentAndRetainLocalTransform(Object& child, Object* parent) {
        child.SetParent(parent, Object::Keep::LocalPose);
    }
    // True when the object or one above it is scaled to nothing.
    static bool HasZeroScale(const Object& object);

    // At any height. Above every root stands none.
    static bool IsParentOf(const Object* parent, const Object& child) {
        return !parent || (parent != &child && child.IsBelow(*parent));
    }
    // "root/panel/button", and the same without "button".
    static std::string GetSceneHierarchy(const Object& object);
    static std::string GetParentsSceneHierarchy(const Object& object);

    // What holds the object's rectangle and all below it if each stood at the same place; nothing for an
    // object without a rectangle.
    static Area CalculateBoundingRect(const Object& object);
    // Where the camera shows the object's rectangle, in pixels.
    static Area CalculateScreenRect(const Object& object, const Camera& camera);
};

} // namespace Zephrun
