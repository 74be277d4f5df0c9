#pragma once

#include "platform/drawing/Renderer.h"
#include "platform/objects/Engine.h"

#include <memory>

namespace platform {

class Camera;
class MeshRenderer;

// What the cameras see beside the objects: the values that every shader reads, the sky, and meshes drawn by
// hand.
class World {
public:
    // "_Bend", "_FogParameters", "_FogColor", "_Ambient", "TRACKBEND_ON": see ShaderValues.
    static ShaderValues& Globals();
    static const Material* Sky();
    static void SetSky(std::shared_ptr<const Material> sky);

    // For this frame alone, by one camera or by all. The mesh and the material must live until it is drawn.
    static void DrawOnce(const DrawItem& item, const Camera* only = nullptr);

private:
    friend class Camera;
    friend class MeshRenderer;
    friend class WorldDrawing;

    struct State;
    static State& Get();
    static void Add(Camera& camera);
    static void Remove(Camera& camera);
    static void Add(MeshRenderer& renderer);
    static void Remove(MeshRenderer& renderer);
};

// Draws what the cameras see, before the interface. While no camera is on, the last picture of the world
// stays.
class WorldDrawing : public EngineModule {
public:
    explicit WorldDrawing(Renderer& renderer) : m_renderer(renderer) {}
    void Draw() override;

private:
    void CollectItems(const Camera& camera);

    Renderer& m_renderer;
    std::vector<DrawItem> m_items;
};

} // namespace platform
