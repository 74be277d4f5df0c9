#pragma once

#include "platform/objects/Object.h"

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace platform {

// A set of objects that are loaded and unloaded together.
class Scene {
public:
    explicit Scene(std::string name) : m_name(std::move(name)) {}
    ~Scene() { Clear(); }
    Scene(const Scene&) = delete;

    const std::string& Name() const { return m_name; }
    std::span<const std::unique_ptr<Object>> Roots() const { return m_roots; }

    // Runs OnCreate() and OnEnable() of all active objects as one batch. Needed only for scenes built in
    // code; loading a scene does it.
    void Activate();
    void Clear();

private:
    friend class Object;
    friend class Scenes;

    std::string m_name;
    std::vector<std::unique_ptr<Object>> m_roots;
    bool m_isActivated = false; // objects added from now on are activated immediately
};

// Loads, unloads and searches scenes.
class Scenes {
public:
    // Receives the new scene before any of its hooks runs, or null if its data is invalid.
    using LoadCallback = std::function<void(const Scene* scene)>;
    // Loads the scene at the start of the next frame, in addition to those already loaded, even if it is one
    // of them. Logs an error and returns false if there is no such scene.
    static bool Load(std::string_view name, LoadCallback onLoaded = {});
    // Unloads immediately: on return the hooks have run and all Refs are null. If the scene is loaded more
    // than once, the oldest copy is unloaded.
    static bool Unload(std::string_view name);
    static bool IsLoaded(std::string_view name) { return Find(name) != nullptr; }
    static Scene* Find(std::string_view name);
    // The scene that receives objects created without a parent.
    static Scene& Active();
    // Makes the object a root of the persistent scene, so that its subtree survives unloading.
    static void MakePersistent(Object& object);
    static std::span<const std::unique_ptr<Scene>> All();

    // These search scene by scene, depth first, and include inactive objects.
    // A path is a list of names: "canvas/panel".
    static Object* FindObject(std::string_view path);
    static Object* FindByTag(std::string_view tag);
    template <class T>
    static T* FindFirst(Object::Include include = Object::Include::Active) {
        for (const auto& scene : All()) {
            for (const auto& root : scene->Roots()) {
                if (T* found = root->template GetInSubtree<T>(include)) return found;
            }
        }
        return nullptr;
    }
    template <class T>
    static std::vector<T*> FindAll(Object::Include include = Object::Include::Active) {
        std::vector<T*> all;
        for (const auto& scene : All()) {
            for (const auto& root : scene->Roots()) {
                const std::vector<T*> found = root->template GetAllInSubtree<T>(include);
                all.insert(all.end(), found.begin(), found.end());
            }
        }
        return all;
    }

private:
    friend class Engine;

    struct Request {
        std::string Name;
        LoadCallback OnLoaded;
    };

    void AddPersistentScene();
    // Loads the scenes that were requested during the last frame.
    void LoadRequested();
    void Clear();

    std::vector<std::unique_ptr<Scene>> m_scenes; // the first is the persistent scene
    std::vector<Request> m_requests;
};

} // namespace platform
