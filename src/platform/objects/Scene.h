#pragma once

#include "platform/objects/Object.h"

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace platform {

// A set of objects that came together and goes together.
class Scene {
public:
    explicit Scene(std::string name) : m_name(std::move(name)) {}
    ~Scene() { Clear(); }
    Scene(const Scene&) = delete;

    const std::string& Name() const { return m_name; }
    std::span<const std::unique_ptr<Object>> Roots() const { return m_roots; }

    // Runs the creation and enable hooks of everything that is active, as one batch. For scenes built by
    // hand; a loaded scene has done so.
    void Activate();
    void Clear();

private:
    friend class Object;
    friend class Scenes;

    std::string m_name;
    std::vector<std::unique_ptr<Object>> m_roots;
    bool m_isActivated = false; // objects that join become active at once
};

// The loaded scenes.
class Scenes {
public:
    // Gets the new scene before any of its hooks runs, or none when its data is wrong.
    using LoadCallback = std::function<void(const Scene* scene)>;
    // The scene exists from the beginning of the next frame, beside the others and beside copies of itself.
    // False, with a logged error, when there is none of this name.
    static bool Load(std::string_view name, LoadCallback onLoaded = {});
    // Inside the call: hooks run and references read none on return. Of several copies the oldest goes.
    static bool Unload(std::string_view name);
    static bool IsLoaded(std::string_view name) { return Find(name) != nullptr; }
    static Scene* Find(std::string_view name);
    // Where objects go that are made without a parent.
    static Scene& Active();
    // Keeps the object and all below it when its scene goes.
    static void MakePersistent(Object& object);
    static std::span<const std::unique_ptr<Scene>> All();

    // In scene order, depth first. Objects are found inactive too; a path leads through names:
    // "canvas/panel".
    static Object* FindObject(std::string_view path);
    static Object* FindByTag(std::string_view tag);
    static std::vector<Object*> FindAllByTag(std::string_view tag);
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
    // What was asked for during the last frame comes into being.
    void LoadRequested();
    void Clear();

    std::vector<std::unique_ptr<Scene>> m_scenes; // the first one is never unloaded
    std::vector<Request> m_requests;
};

} // namespace platform
