#pragma once

#include "platform/objects/Component.h"

#include <span>
#include <string>
#include <vector>

namespace platform {

class Scene;

// A thing in a scene: a name, a pose, children and components. x is right, y up, z forward.
class Object final : public Entity {
    REFLECTED
public:
    // At its parent's place, unrotated, unit scale; without a parent in the active scene. Whatever is made,
    // copied or put below an object that has gone goes with it.
    static Object& Make(std::string name, Object* parent = nullptr);
    // The same in a scene of the caller's choice, for those who build scenes.
    static Object& MakeIn(Scene& scene, std::string name, Object* parent = nullptr);
    // A deep copy as the parent's last child. References inside the tree lead to the copies, others are
    // shared.
    Object& Copy(Object* parent = nullptr) const;

    const std::string& Name() const { return m_name; }
    void SetName(std::string_view name) { m_name = name; }
    const std::string& Tag() const { return m_tag; }
    void SetTag(std::string tag) { m_tag = std::move(tag); }
    int Layer() const { return m_layer; }
    void SetLayer(int layer); // 0 to 31
    Scene* InScene() const { return m_scene; }

    // --- On and off ---

    bool IsActive() const { return m_isActive; }
    bool IsActiveInHierarchy() const { return m_isActiveInHierarchy; }
    void SetActive(bool active);

    // --- Destruction ---

    // Goes at the end of this frame, or after so many seconds of game time. So does all that stands below it
    // by then or now, wherever that is put meanwhile.
    static void Destroy(Entity* entity);
    static void Destroy(Object* object, float seconds);
    // Hooks run and references read none when this returns.
    static void DestroyNow(Object* object);

    // --- The tree ---

    enum class Keep { WorldPose, LocalPose };

    Object* Parent() const { return m_parent; }
    void SetParent(Object* parent, Keep keep = Keep::WorldPose);
    std::span<const std::unique_ptr<Object>> Children() const { return m_children; }
    int IndexInParent() const;
    void SetIndexInParent(int place);
    bool IsInSubtreeOf(const Object& other) const; // or the other itself
    Object& Root();
    // Follows names from here: "panel/list/title". Inactive objects are found too.
    Object* FindChild(std::string_view path) const;
    // The first object of this name below, depth first.
    Object* FindDescendant(std::string_view name) const;

    // --- Components ---

    std::span<const std::unique_ptr<Component>> Components() const { return m_components; }
    template <class T>
    T& Add() {
        return static_cast<T&>(Add(T::s_class));
    }
    Component& Add(const ClassInfo& component);

    enum class Include { Active, Inactive };

    // The first one of a class or its heirs: on this object, on it and below (depth first), on it and above.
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

    // Calls the operation of this name and number of arguments on every component that lists it. Nobody has
    // to. The parameters' types must be exactly those handed over.
    template <class... A>
    void Send(std::string_view operation, const A&... arguments) {
        const std::array<Argument, sizeof...(A)> list{Argument::Of(arguments)...};
        SendArguments(operation, list);
    }
    // To this object and all below it, or to it and all above.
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
    glm::vec3 Scale() const; // of this object and all its parents, along its own axes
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
    // Rises with every change of the world pose.
    std::uint32_t PoseVersion() const { return m_poseVersion; }

private:
    friend class Component;
    friend class Engine;
    friend class Scene;
    friend class Scenes;

    explicit Object(std::string name) : m_name(std::move(name)) {}

    template <class T>
    static const ClassInfo& ClassOf() {
        static_assert(std::is_same_v<decltype(&T::ListsItsMembers), void (T::*)() const>,
                      "components are looked for by classes that are REFLECTED");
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
    // Where the parent, or the scene for its roots, keeps this object.
    std::vector<std::unique_ptr<Object>>& Siblings() const;
    std::unique_ptr<Object> Detach();
    // The scene counts only where there is no parent.
    static Object& Attach(std::unique_ptr<Object> object, Object* parent, Scene& scene);
    // The same without the hooks of activity.
    static Object& Link(std::unique_ptr<Object> object, Object* parent, Scene& scene);
    void EnterScene(Scene& scene);
    void LeaveScene();
    void NotifyParentChanged();
    bool IsDestroyed() const { return m_isBeingDestroyed && !m_scene; }
    // Takes the parents' state over and runs the hooks that follow from it.
    void RefreshActivity();
    void CollectChanged(bool parentActive);
    static void RunBatch(std::size_t start);

    void MarkForDestruction();
    // Also while its last hooks are on the stack.
    void FinishDestruction();
    void CollectForDestruction();
    static void RemoveNow(Component* component);
    void InvalidateWorldMatrix();

    std::string m_name;
    std::string m_tag;
    int m_layer = 0;
    bool m_isActive = true;
    bool m_isActiveInHierarchy = false;
    bool m_isBeingDestroyed = false; // its last hooks run or have run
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
