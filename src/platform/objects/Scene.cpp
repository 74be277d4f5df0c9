/*
 * Keeps the list of loaded scenes and searches the objects in them. Load() only queues a request;
 * LoadRequested() later reads the data, calls the callback, appends the scene to the list and
 * activates it, in that order. The front of the list is the persistent scene, which Active(),
 * MakePersistent() and Clear() rely on, so AddPersistentScene() has to come before them.
 */
#include "platform/objects/Scene.h"

#include "platform/data/SceneReader.h"
#include "platform/log/Console.h"
#include "platform/objects/Engine.h"
#include "platform/objects/Guarded.h"

#include <algorithm>

namespace platform {
namespace {

// Searches depth first until `visit` returns an object.
template <class Visit>
Object* Search(std::span<const std::unique_ptr<Object>> objects, const Visit& visit) {
    for (const auto& object : objects) {
        // An object is tried before its children, so a parent wins over a descendant that matches
        // as well.
        if (Object* found = visit(*object)) return found;
        if (Object* found = Search(object->Children(), visit)) return found;
    }
    return nullptr;
}

template <class Visit>
Object* SearchScenes(const Visit& visit) {
    for (const auto& scene : Scenes::All()) {
        if (Object* found = Search(scene->Roots(), visit)) return found;
    }
    return nullptr;
}

} // namespace

// Takes the front again on each pass, so hooks may change the list meanwhile. The loop ends only
// once FinishDestruction() has taken each object out of m_roots.
void Scene::Clear() {
    while (!m_roots.empty()) m_roots.front()->FinishDestruction();
}

void Scenes::AddPersistentScene() {
    // The list must still be empty here, or front() below would be another scene.
    m_scenes.push_back(std::make_unique<Scene>("Kept"));
    m_scenes.front()->Activate();
}

// Unloads the newest scene first. The persistent scene stays in the list, because destroy hooks may still
// create objects.
void Scenes::Clear() {
    while (m_scenes.size() > 1) {
        const std::unique_ptr<Scene> unloaded = std::move(m_scenes.back());
        m_scenes.pop_back();
    }
    m_scenes.front()->Clear();
}

std::span<const std::unique_ptr<Scene>> Scenes::All() { return Engine::Get().m_scenes.m_scenes; }

Scene* Scenes::Find(std::string_view name) {
    const auto scenes = All();
    const auto found =
        std::ranges::find(scenes, name, [](const auto& scene) { return std::string_view(scene->Name()); });
    return found == scenes.end() ? nullptr : found->get();
}

Scene& Scenes::Active() {
    const auto scenes = All();
    // Index 1 is the oldest scene after the persistent one. When it is unloaded, the next oldest
    // becomes active.
    return scenes.size() > 1 ? *scenes[1] : *scenes[0];
}

bool Scenes::Load(std::string_view name, LoadCallback onLoaded) {
    if (!SceneReader::Exists(name)) {
        Console::LogError(std::string("There is no scene \"").append(name).append("\""));
        return false;
    }
    Engine::Get().m_scenes.m_requests.push_back({std::string(name), std::move(onLoaded)});
    return true;
}

void Scenes::LoadRequested() {
    // The queue is emptied first: a callback or hook that calls Load() then adds to a fresh list,
    // to be handled by the next call, and does not disturb this loop.
    for (const auto& [name, onLoaded] : std::exchange(m_requests, {})) {
        auto scene = std::make_unique<Scene>(name);
        try {
            SceneReader::Read(name, *scene);
        } catch (const std::exception& error) {
            Console::LogError(std::string("The scene \"")
                                  .append(name)
                                  .append("\" could not be loaded: ")
                                  .append(error.what()));
            // Drops what was read before the error, so that the callback gets null and nothing is
            // added.
            scene.reset();
        }
        if (onLoaded) RunGuarded("loading " + name, [&] { onLoaded(scene.get()); });
        if (!scene) continue;
        // The scene joins the list before its activation, so that hooks can already find its
        // objects.
        m_scenes.push_back(std::move(scene));
        m_scenes.back()->Activate();
    }
}

bool Scenes::Unload(std::string_view name) {
    auto& scenes = Engine::Get().m_scenes.m_scenes;
    const auto found =
        std::ranges::find(scenes, name, [](const auto& scene) { return std::string_view(scene->Name()); });
    if (found == scenes.end() || found == scenes.begin()) return false;
    // Remove the scene from the list first, because its destroy hooks may load and unload other scenes.
    const std::unique_ptr<Scene> unloaded = std::move(*found);
    // This erases an emptied pointer. The scene itself is destroyed on return, when `unloaded`
    // goes out of scope.
    scenes.erase(found);
    return true;
}

void Scenes::MakePersistent(Object& object) {
    Scene& persistent = *All().front();
    object.SetParent(nullptr);
    // An object that was already in the persistent scene has only become a root.
    if (object.m_isBeingDestroyed || object.m_scene == &persistent) return;
    Object::Attach(object.Detach(), nullptr, persistent);
}

Object* Scenes::FindObject(std::string_view path) {
    const std::size_t slash = path.find('/');
    return SearchScenes([&](Object& object) -> Object* {
        // For "canvas/panel", this compares "canvas" at any depth and then asks for the child
        // "panel". If that gives null, the search goes on to the next "canvas".
        if (object.Name() != path.substr(0, slash)) return nullptr;
        return slash == std::string_view::npos ? &object : object.FindChild(path.substr(slash + 1));
    });
}

Object* Scenes::FindByTag(std::string_view tag) {
    return SearchScenes([&](Object& object) { return object.Tag() == tag ? &object : nullptr; });
}

} // namespace platform
