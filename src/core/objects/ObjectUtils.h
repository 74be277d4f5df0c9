#pragma once

#include "core/Platform.h"
#include "platform/objects/Object.h"

#include <functional>
#include <string_view>
#include <vector>

namespace Zephrun {

// Ways through a tree of objects that Object itself does not have. Inactive objects count too.
class ObjectUtils {
public:
    // The object itself or the first one below it, depth first; or none.
    static Object* FindInChildren(Object& source, std::string_view name);
    static Object* FindTagInChildren(Object& source, std::string_view tag);

    // The first T on the object or below it, else on the nearest one above; or none.
    template <class T>
    static T* FindComponentInTree(const Object& source) {
        T* found = source.GetBelow<T>(Object::Include::Inactive);
        return found ? found : source.GetAbove<T>();
    }
    // True when the object had none.
    template <class T>
    static bool EnsureComponent(Object& object) {
        const bool isMissing = !object.Get<T>();
        if (isMissing) object.Add<T>();
        return isMissing;
    }

    // A copy that stands so below its parent.
    static Object& SpawnPrefab(const Object& prefab, const glm::vec3& position, const glm::quat& rotation,
                               Object* parent);

    static void SetChildrenActive(Object& object, bool active);
    static void DestroyChildren(Object& object);
    // Letter case does not count, and equal names keep their order.
    static void SortChildrenByName(Object& container);

    // 0 for a root.
    static int GetDepthInHierarchy(const Object& object);
    // For sorting: true when a reader of the scenes meets x before y.
    static bool GameObjectsHierarchySort(const Object& x, const Object& y);

    using Visit = std::function<void(Object& object)>;
    // The children of `parent` have the depth 0. What stands below inactive ones can be left out.
    static void ActionForEachChildAtDepth(Object& parent, const Visit& callback, int targetDepth,
                                          bool ignoreIfParentInactive = false);
    // Everything below the parent, each object after all that stands below it.
    static void GetAllChildren_LeafFirst(const Object& parent, std::vector<Object*>& list);
};

} // namespace Zephrun
