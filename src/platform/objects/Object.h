#pragma once

#include "platform/objects/Component.h"

#include <span>
#include <string>
#include <vector>

namespace platform {

class Scene;

// A node of the scene graph, with a name, a pose, children and components. x is right, y up, z forward.
class Object final : public Entity {
    REFLECTED
public:
    // Creates an object with an identity local pose. Without a parent it becomes a root of the active scene.
    // An object that is created, copied or moved under a destroyed parent is destroyed too.
    static Object& Make(std::string_view name, Object* parent = nullptr);
    // The same in a given scene, for code that builds scenes.
    static Object& MakeIn(Scene& scene, std::string_view name, Object* parent = nullptr);
    // Adds a deep copy as the parent's last child. References within the tree are remapped to the copies;
    // other references keep their targets.
    Object& Copy(Object* parent = nullptr) const;

    const std::string& Name() const { return m_name; }
    void SetName(std::string_view name) { m_name = name; }
    const std::string& Tag() const { return m_tag; }
    void SetTag(std::string tag) { m_tag = std::move(tag); }
    int Layer() const { return m_layer; }
    void SetLayer(int layer); // 0 to 31
    Scene* InScene() const { return m_scene; }

    // --- Activation ---

    bool IsActive() const { return m_isActive; }
    bool IsActiveInHierarchy() const { return m_isActiveInHierarchy; }
    void SetActive(bool active);
    // Calls OnPrepare() on the components of this object and its descendants, inactive ones too. Call it on
    // an object that is created ahead of its use, so that the first use allocates nothing.
    void PrepareSubtree();

    // --- Destruction ---

    // Destroys the entity at the end of this frame, or after `seconds` of game time. This includes the
    // descendants at that time, and those that were descendants when it was marked, even if they were
    // reparented since.
    static void Destroy(Entity* entity);
    static void Destroy(Object* object, float seconds);
    // Destroys immediately: on return the hooks have run and all Refs are null.
    static void DestroyNow(Object* object);

    // --- The tree ---

    enum class Keep { WorldPose, LocalPose };

    Object* Parent() const { return m_parent; }
    void SetParent(Object* parent, Keep keep = Keep::WorldPose);
    std::span<const std::unique_ptr<Object>> Children() const { return m_children; }
    void ReserveChildren(std::size_t count) { m_children.reserve(count); }
    int IndexInParent() const;
    void SetIndexInParent(int index);
    bool IsInSubtreeOf(const Object& other) const; // also true for `other` itself
    Object& Root();
    // Finds a descendant by its relative path: "panel/list/title". Includes inactive objects.
    Object* FindChild(std::string_view path) const;
    // Finds the first descendant with this name, depth first.
    Object* FindDescendant(std::string_view name) const;

    // --- Components ---

    std::span<const std::unique_ptr<Component>> Components() const { return m_components; }
    template <class T>
    T& Add() {
        return static_cast<T&>(Add(T::s_class));
    }
    Component& Add(const ClassInfo& component);

    enum class Include { Active, Inactive };

    // These return the first component of a class or a subclass, or null. GetInSubtree() searches depth
    // first. Both it and GetInAncestors() start with this object.
    template <class T>
    T* Get() const {
        return static_cast<T*>(Get(ClassOf<T>()));
    }
    template <class T>
    T* GetInSubtree(Include include = Include::Active) const {
        return static_cast<T*>(GetInSubtree(ClassOf<T>(), include));
    }
    template <class T>
    T* GetInAncestors(Include include = Include::Active) const {
        return static_cast<T*>(GetInAncestors(ClassOf<T>(), include));
    }
    template <class T>
    std::vector<T*> GetAll() const {
        return Cast<T>(&Object::Collect, Include::Inactive);
    }
    template <class T>
    std::vector<T*> GetAllInSubtree(Include include = Include::Active) const {
        return Cast<T>(&Object::CollectInSubtree, include);
    }
    Component* Get(const ClassInfo& component) const;
    Component* GetInSubtree(const ClassInfo& component, Include include) const;
    Component* GetInAncestors(const ClassInfo& component, Include include) const;

    // --- Messages by name ---

    // Calls the operation with this name and argument count on every component that has it. It is not an
    // error if no component does. The argument types must match the parameter types exactly.
    template <class... A>
    void Send(std::string_view operation, const A&... arguments) {
        const std::array<Argument, sizeof...(A)> list{Argument::Of(arguments)...};
        SendArguments(operation, list);
    }
    // Like Send(), to this object and all its descendants, or to it and all its ancestors.
    template <class... A>
    void SendToSubtree(std::string_view operation, const A&... arguments) {
        const std::array<Argument, sizeof...(A)> list{Argument::Of(arguments)...};
        SendArgumentsToSubtree(operation, list);
    }
    template <class... A>
    void SendToAncestors(std::string_view operation, const A&... arguments) {
        for (Object* object = this; object; object = object->m_parent) object->Send(operation, arguments...);
    }
    void SendArguments(std::string_view operation, std::span<const Argument> arguments);
    void SendArgumentsToSubtree(std::string_view operation, std::span<const Argument> arguments);

    // --- The pose ---

    const glm::vec3& LocalPosition() const { return m_localPosition; }
    const glm::quat& LocalRotation() const { return m_localRotation; }
    const glm::vec3& LocalScale() const { return m_localScale; }
    void SetLocalPosition(const glm::vec3& position);
    void SetLocalRotation(const glm::quat& rotation);
    void SetLocalScale(const glm::vec3& scale);

    glm::vec3 Position() const { return glm::vec3(ToWorld()[3]); }
    glm::quat Rotation() const;
    glm::vec3 Scale() const; // the product of this object's and its ancestors' local scales
    void SetPosition(const glm::vec3& position);
    void SetRotation(const glm::quat& rotation);
    void SetPose(const glm::vec3& position, const glm::quat& rotation);

    glm::vec3 Right() const { return Rotation() * glm::vec3(1, 0, 0); }
    glm::vec3 Up() const { return Rotation() * glm::vec3(0, 1, 0); }
    glm::vec3 Forward() const { return Rotation() * glm::vec3(0, 0, 1); }

    const glm::mat4& ToWorld() const;
    glm::mat4 ToLocal() const { return glm::inverse(ToWorld()); }
    glm::vec3 PointToWorld(const glm::vec3& point) const {
        return glm::vec3(ToWorld() * glm::vec4(point, 1));
    }
    glm::vec3 PointToLocal(const glm::vec3& point) const {
        return glm::vec3(ToLocal() * glm::vec4(point, 1));
    }
    glm::vec3 DirectionToWorld(const glm::vec3& direction) const { return Rotation() * direction; }
    glm::vec3 DirectionToLocal(const glm::vec3& direction) const {
        return glm::inverse(Rotation()) * direction;
    }
    // Incremented when the world pose changes.
    std::uint32_t PoseVersion() const { return m_poseVersion; }

private:
    friend class Component;
    friend class Engine;
    friend class Scene;
    friend class Scenes;

    explicit Object(std::string_view name) : m_name(name) {}

    template <class T>
    static const ClassInfo& ClassOf() {
        static_assert(std::is_same_v<decltype(&T::ListsItsMembers), void (T::*)() const>,
                      "only REFLECTED classes can be searched for");
        return T::s_class;
    }
    using Collector = void (Object::*)(const ClassInfo&, Include, std::vector<Component*>&) const;
    template <class T>
    std::vector<T*> Cast(Collector collector, Include include) const {
        std::vector<Component*> found;
        (this->*collector)(ClassOf<T>(), include, found);
        std::vector<T*> cast;
        cast.reserve(found.size());
        for (Component* component : found) cast.push_back(static_cast<T*>(component));
        return cast;
    }
    void Collect(const ClassInfo& component, Include include, std::vector<Component*>& found) const;
    void CollectInSubtree(const ClassInfo& component, Include include, std::vector<Component*>& found) const;

    std::unique_ptr<Object> CopyTree(CopyMap& copies) const;
    void RemapReferences(const CopyMap& copies);
    // The list that owns this object: the parent's children or the scene's roots.
    std::vector<std::unique_ptr<Object>>& Siblings() const;
    std::unique_ptr<Object> Detach();
    // `scene` is used only if there is no parent.
    static Object& Attach(std::unique_ptr<Object> object, Object* parent, Scene& scene);
    // Like Attach(), but does not run the activation hooks.
    static Object& Link(std::unique_ptr<Object> object, Object* parent, Scene& scene);
    void EnterScene(Scene& scene);
    void LeaveScene();
    void NotifyParentChanged();
    bool IsDestroyed() const { return m_isBeingDestroyed && !m_scene; }
    // Recomputes IsActiveInHierarchy() for the subtree and runs the resulting hooks.
    void RefreshActivity();
    void CollectChanged(bool parentActive);
    static void RunBatch(std::size_t start);

    void MarkForDestruction();
    // Safe to call while the object's destroy hooks are running.
    void FinishDestruction();
    void CollectForDestruction();
    static void RemoveNow(Component* component);
    void InvalidateWorldMatrix();

    std::string m_name;
    std::string m_tag;
    int m_layer = 0;
    bool m_isActive = true;
    bool m_isActiveInHierarchy = false;
    bool m_isBeingDestroyed = false; // the destroy hooks are running or have run
    Scene* m_scene = nullptr;
    Object* m_parent = nullptr;
    std::vector<std::unique_ptr<Object>> m_children;
    std::vector<std::unique_ptr<Component>> m_components;

    glm::vec3 m_localPosition{0};
    glm::quat m_localRotation{1, 0, 0, 0};
    glm::vec3 m_localScale{1};
    mutable glm::mat4 m_toWorld{1};
    mutable bool m_isWorldMatrixValid = false;
    std::uint32_t m_poseVersion = 0;
};

template <class T>
T* Component::Get() const {
    return m_owner->Get<T>();
}

} // namespace platform
