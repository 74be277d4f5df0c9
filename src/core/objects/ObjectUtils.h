#pragma once

#include "core/Platform.h"
#include "platform/objects/Scene.h"

#include <functional>
#include <span>
#include <string_view>
#include <vector>

namespace platform {
class Collider;
class Mesh;
struct Material;
} // namespace platform

namespace Zephrun {

// Functions that search and modify the object hierarchy, beyond what Object provides. Inactive objects are
// included unless a parameter controls this.
class ObjectUtils {
public:
    // These search the object and its descendants, depth first. They return null if nothing matches.
    static Object* FindInChildren(Object& source, std::string_view name);
    static Object* FindTagInChildren(Object& source, std::string_view tag);
    // Joins the names from the root down to the object.
    static std::string GetGameObjectPath(const Object& object, std::string_view separator = "/");

    // --- Component lookup; returns null or an empty list if nothing is found ---

    // Searches the object and its descendants, depth first.
    template <class T>
    static T* GetComponentInChildren(const Object& source) {
        return source.GetInSubtree<T>(Object::Include::Inactive);
    }
    template <class T>
    static T* GetComponentInSelfOrChildren(const Object& source) {
        return GetComponentInChildren<T>(source);
    }
    // Searches the ancestors, nearest first, but not the object itself.
    template <class T>
    static T* GetComponentInParent(const Object& source) {
        return source.Parent() ? source.Parent()->GetInAncestors<T>(Object::Include::Inactive) : nullptr;
    }
    template <class T>
    static T* GetComponentInSelfOrParent(const Object& source) {
        return source.GetInAncestors<T>(Object::Include::Inactive);
    }
    // Searches the object and its descendants, then its ancestors.
    template <class T>
    static T* FindComponentInTree(const Object& source) {
        T* found = GetComponentInChildren<T>(source);
        return found ? found : GetComponentInParent<T>(source);
    }
    // Returns the first T of each direct child that has one, in child order.
    template <class T>
    static std::vector<T*> GetComponentsInChildrenNonRecursive(const Object& source, bool includeInactive) {
        std::vector<T*> found;
        for (const auto& child : source.Children()) {
            if (!includeInactive && !child->IsActive()) continue;
            if (T* component = child->template Get<T>()) found.push_back(component);
        }
        return found;
    }

    // Searches the objects that a ray hit, in the given order, but only interface elements. A hit whose
    // collider is gone is null.
    template <class T>
    static T* FindComponentInRaycastHits(std::span<const Collider* const> raycastHits) {
        for (const Collider* hit : raycastHits) {
            const Object* element = InterfaceElementOf(hit);
            if (T* found = element ? element->Get<T>() : nullptr) return found;
        }
        return nullptr;
    }

    // These search whole scenes, so do not call them every frame.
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
            std::ranges::copy(root->template GetAllInSubtree<T>(Including(includeInactive)),
                              std::back_inserter(all));
        return all;
    }
    // Also searches the loaded templates.
    template <class T>
    static std::vector<T*> FindObjectsOfTypeAll() {
        std::vector<T*> all = FindObjectsOfType<T>(true);
        std::ranges::copy(GetAllObjectsOfTypeFromScene<T>(Templates(), true), std::back_inserter(all));
        return all;
    }

    // --- Creating and modifying ---

    // Adds a T if the object has none. Returns true if it added one.
    template <class T>
    static bool EnsureComponent(Object& object) {
        const bool isMissing = !object.Get<T>();
        if (isMissing) object.Add<T>();
        return isMissing;
    }
    // Adds a new T and copies the original's settings to it.
    template <class T>
    static T& CopyComponent(const T& original, Object& destination) {
        T& copy = destination.Add<T>();
        copy.CopySettings(original);
        return copy;
    }
    // The mesh is shared and the material is copied.
    static void AddMeshFilterAndRenderer(Object& parent, std::shared_ptr<const Mesh> mesh,
                                         const Material& material, int sortOrder);

    // Creates a copy under `parent`, with the prefab's local pose or with the given one.
    static Object& SpawnPrefab(const Object& prefab, Object* parent) { return prefab.Copy(parent); }
    static Object& SpawnPrefab(const Object& prefab, glm::vec3 position, glm::quat rotation, Object* parent);
    // The same for a component's object. Returns the copy's T.
    template <std::derived_from<Component> T>
    static T& SpawnPrefab(const T& prefab, Object* parent) {
        return *SpawnPrefab(prefab.Owner(), parent).template Get<T>();
    }
    template <std::derived_from<Component> T>
    static T& SpawnPrefab(const T& prefab, glm::vec3 position, glm::quat rotation, Object* parent) {
        return *SpawnPrefab(prefab.Owner(), position, rotation, parent).template Get<T>();
    }

    // Sets the layer of the object and all its descendants. An unknown layer name is ignored.
    static void SetLayerRecursively(Object& object, std::string_view layerName);
    static void SetLayerRecursively(Object& object, int newLayer);
    static void SetChildrenActive(Object& object, bool active);
    static void DestroyChildren(Object& object);
    // The sort is stable and case-insensitive.
    static void SortChildrenByName(Object& container);

    // --- Order ---

    // Returns 0 for a root object.
    static int GetDepthInHierarchy(const Object& object);
    // Increases in depth-first order within a scene, provided that every object has fewer than ten children.
    static double GetGlobalHierarchyIndex(const Object& object);
    // A comparator: returns true if x comes before y in a depth-first traversal of the scenes.
    static bool GameObjectsHierarchySort(const Object& x, const Object& y);

    using Visit = std::function<void(Object& object)>;
    // The children of `parent` have the depth `currentDepth`.
    // `ignoreIfParentInactive` skips the descendants of inactive objects.
    static void ActionForEachChildAtDepth(Object& parent, const Visit& callback, int targetDepth,
                                          bool ignoreIfParentInactive = false, int currentDepth = 0);
    // Appends all descendants in post-order: each object comes after its own descendants.
    static void GetAllChildren_LeafFirst(const Object& parent, std::vector<Object*>& list);

private:
    static Object::Include Including(bool inactive) {
        return inactive ? Object::Include::Inactive : Object::Include::Active;
    }
    static const Scene& Templates();
    // Returns null unless the collider belongs to an interface element.
    static const Object* InterfaceElementOf(const Collider* hit);
};

} // namespace Zephrun
