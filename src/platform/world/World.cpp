#include "platform/world/World.h"

#include "platform/particles/ParticleSystem.h"
#include "platform/world/Camera.h"
#include "platform/world/KeptPicture.h"
#include "platform/world/MeshRenderer.h"

#include <algorithm>
#include <limits>

namespace platform {

struct World::State {
    // Starts with enough room that spawning pooled objects does not allocate.
    State() { Renderers.reserve(2048); }

    ShaderValues Globals;
    std::shared_ptr<const Material> Sky;
    bool ForgetsLastImage = false;
    int MaxShaderLod = std::numeric_limits<int>::max();
    std::vector<Camera*> Cameras; // sorted by order
    std::vector<MeshRenderer*> Renderers;
    struct FrameItem {
        DrawItem Item;
        const Camera* Only;
    };
    std::vector<FrameItem> FrameItems;
    std::uint64_t ItemsFrame = 0;

    // Drops the items of earlier frames. Without a renderer they would pile up.
    void DropOldItems() {
        if (std::exchange(ItemsFrame, Time::Frame()) != Time::Frame()) FrameItems.clear();
    }
};

World::State& World::Get() { return Engine::State<State>(); }

ShaderValues& World::Globals() { return Get().Globals; }
const Material* World::Sky() { return Get().Sky.get(); }
void World::SetSky(std::shared_ptr<const Material> sky) { Get().Sky = std::move(sky); }
int World::MaxShaderLod() { return Get().MaxShaderLod; }
void World::SetMaxShaderLod(int lod) { Get().MaxShaderLod = lod; }
void World::ForgetLastImage() { Get().ForgetsLastImage = true; }
void World::DrawOnce(const DrawItem& item, const Camera* only) {
    Get().DropOldItems();
    Get().FrameItems.push_back({item, only});
}

// A camera that draws no layer and clears only depth exists just for the interface, so it is not listed.
void World::Add(Camera& camera) {
    if (camera.layers == 0 && camera.clear == Camera::Clear::Depth) return;
    std::vector<Camera*>& cameras = Get().Cameras;
    const auto order = [](const Camera* one) { return one->order; };
    cameras.insert(std::ranges::upper_bound(cameras, camera.order, {}, order), &camera);
}

void World::Remove(Camera& camera) { std::erase(Get().Cameras, &camera); }

// The order of the renderers does not matter, so `Remove` moves the last one into the gap.
void World::Add(MeshRenderer& renderer) {
    std::vector<MeshRenderer*>& renderers = Get().Renderers;
    renderer.m_index = renderers.size();
    renderers.push_back(&renderer);
}

void World::Remove(MeshRenderer& renderer) {
    std::vector<MeshRenderer*>& renderers = Get().Renderers;
    renderers.back()->m_index = renderer.m_index;
    renderers[renderer.m_index] = renderers.back();
    renderers.pop_back();
}

void WorldDrawing::Draw() {
    KeptPicture::BeginDrawing(m_renderer);
    World::State& world = World::Get();
    world.DropOldItems();
    if (std::exchange(world.ForgetsLastImage, false)) m_renderer.ForgetLastWorld();
    if (world.Cameras.empty()) m_renderer.DrawLastWorld({0, 0, 0, 1});
    for (const Camera* camera : world.Cameras) {
        CollectItems(*camera);
        m_renderer.DrawWorld(camera->MakeView(), world.Globals, m_items);
    }
}

void WorldDrawing::CollectItems(const Camera& camera) {
    m_items.clear();
    if (camera.layers == 0) return;
    const World::State& world = World::Get();
    for (const auto& [item, only] : world.FrameItems) {
        if (!only || only == &camera) m_items.push_back(item);
    }
    for (const MeshRenderer* renderer : world.Renderers) {
        if (renderer->CurrentMesh()) m_items.push_back(renderer->MakeItem());
    }
    const View view = camera.MakeView();
    for (ParticleSystem* system : ParticleSystem::AllEnabled()) {
        const DrawItem item = system->MakeItem(view);
        if (!item.Copies.empty()) m_items.push_back(item);
    }
}

} // namespace platform
