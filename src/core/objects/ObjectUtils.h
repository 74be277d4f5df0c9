#pragma once

#include "core/Platform.h"
#include "platform/objects/Scene.h"

#include <functional>
#include <string_view>
#include <vector>

namespace platform {
class Mesh;
struct Material;
} // namespace platform

namespace Zephrun {

// Ways through a tree of objects that Object itself does not have. Inactive objects count too, unless a call
// asks whether they should.
class ObjectUtils {
public:
    // The object itself or the first one below it, depth first; or none.
    static Object* FindInChildren(Object& source, std::string_view name);
    static Object* FindTagInChildren(Object& source, std::string_view tag);
    // From the root down.
    static std::string GetGameObjectPath(const Object& object, std::string_view separator = "/");

    // --- Components; none where there is no such one ---

    // On the object or below it, depth first.
    template <class T>
    static T* GetComponentInChildren(const Object& source) {
        return source.GetBelow<T>(Object::Include::Inactive);
    }
    template <class T>
    static T* GetComponentInSelfOrChildren(const Object& source) {
        return GetComponentInChildren<T>(source);
    }
    // On the nearest object above it.
    template <class T>
    static T* GetComponentInParent(const Object& source) {
        return source.Parent() ? source.Parent()->GetAbove<T>(Object::Include::Inactive) : nullptr;
    }
    template <class T>
    static T* GetComponentInSelfOrParent(const Object& source) {
        return source.GetAbove<T>(Object::Include::Inactive);
    }
    // On the object or below it, else above it.
    template <class T>
    static T* FindComponentInTree(const Object& source) {
        T* found = GetComponentInChildren<T>(source);
        return found ? found : GetComponentInParent<T>(source);
    }
    // The first T of each direct child that has one, in the order of the children.
    template <class T>
    static std::vector<T*> GetComponentsInChildrenNonRecursive(const Object& source, bool includeInactive) {
        std::vector<T*> found;
        for (const auto& child : source.Children()) {
            if (!includeInactive && !child->IsActive()) continue;
            if (T* component = child->template Get<T>()) found.push_back(component);
        }
        return found;
    }

    // These walk through whole scenes: not for every frame.
    template <class T>
    static T* FindObjectOfType(bool includeDisabled = false) {
        return Scenes::FindFirst<T>(Including(includeDisabled));
    }
    template <class T>
    static std::vector<T*> FindObjectsOfType(bool includeDisabled = false) {
        return Scenes::FindAll<T>(Including(includeDisabled));
    }
    template <class T>
    static std::vector<T*> GetAllObjectsOfTypeFromScene(const Scene& scene, bool includeInactive) {
        std::vector<T*> all;
        for (const auto& root : scene.Roots())
            std::ranges::copy(root->template GetAllBelow<T>(Including(includeInactive)),
                              std::back_inserter(all));
        return all;
    }
    // With those of the loaded templates.
    template <class T>
    static std::vector<T*> FindObjectsOfTypeAll() {
        std::vector<T*> all = FindObjectsOfType<T>(true);
        std::ranges::copy(GetAllObjectsOfTypeFromScene<T>(Templates(), true), std::back_inserter(all));
        return all;
    }

    // --- Making and changing ---

    // True when the object had none.
    template <class T>
    static bool EnsureComponent(Object& object) {
        const bool isMissing = !object.Get<T>();
        if (isMissing) object.Add<T>();
        return isMissing;
    }
    // A new T with the settings of the original.
    template <class T>
    static T& CopyComponent(const T& original, Object& destination) {
        T& copy = destination.Add<T>();
        copy.CopySettings(original);
        return copy;
    }
    // The mesh is shared, the material copied.
    static void AddMeshFilterAndRenderer(Object& parent, std::shared_ptr<const Mesh> mesh,
                                         const Material& material, int sortOrder);

    // A copy that stands below its parent as the template does below its own, or as the call says.
    static Object& SpawnPrefab(const Object& prefab, Object* parent) { return prefab.Copy(parent); }
    static Object& SpawnPrefab(const Object& prefab, const glm::vec3& position, const glm::quat& rotation,
                               Object* parent);

    // With all below the object. A name that no layer has changes nothing.
    static void SetLayerRecursively(Object& object, std::string_view layerName);
    static void SetLayerRecursively(Object& object, int newLayer);
    static void SetChildrenActive(Object& object, bool active);
    static void DestroyChildren(Object& object);
    // Letter case does not count, and equal names keep their order.
    static void SortChildrenByName(Object& container);

    // --- Order ---

    // 0 for a root.
    static int GetDepthInHierarchy(const Object& object);
    // Rises in the order of a scene, as long as no object in it has ten children.
    static double GetGlobalHierarchyIndex(const Object& object);
    // For sorting: true when a reader of the scenes meets x before y.
    static bool GameObjectsHierarchySort(const Object& x, const Object& y);

    using Visit = std::function<void(Object& object)>;
    // The children of `parent` have the depth 0. What stands below inactive ones can be left out.
    static void ActionForEachChildAtDepth(Object& parent, const Visit& callback, int targetDepth,
                                          bool ignoreIfParentInactive = false);
    // Everything below the parent, each object after all that stands below it.
    static void GetAllChildren_LeafFirst(const Object& parent, std::vector<Object*>& list);

private:
    static Object::Include Including(bool inactive) {
        return inactive ? Object::Include::Inactive : Object::Include::Active;
    }
    static const Scene& Templates();
};

} // namespace Zephrun
