#pragma once

#include "platform/drawing/Renderer.h"
#include "platform/objects/Engine.h"

#include <memory>

namespace platform {

class Camera;
class MeshRenderer;

// The rendering state that belongs to no object: global shader values, the sky, and meshes that are submitted
// for one frame.
class World {
public:
    // ShaderValues.h lists the names.
    static ShaderValues& Globals();
    static const Material* Sky();
    static void SetSky(std::shared_ptr<const Material> sky);
    // Limits the shader level of detail of the materials that are made afterwards. The default is no limit.
    static int MaxShaderLod();
    static void SetMaxShaderLod(int lod);

    // Draws the item in this frame only, with one camera or with all. The mesh and the material must stay
    // alive until the frame is drawn.
    static void DrawOnce(const DrawItem& item, const Camera* only = nullptr);

    // Releases the last image of the world. Call this when a page covers it and no camera is enabled.
    static void ForgetLastImage();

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

// The engine module that renders the cameras, before the interface. While no camera is enabled, it shows the
// last image of the world.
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
