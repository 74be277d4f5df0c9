#pragma once

#include "platform/drawing/driver/GpuCache.h"
#include "platform/drawing/driver/ShaderVariants.h"
#include "platform/drawing/driver/WorldQueue.h"

namespace platform {

// Draws the world for one view, with one instance buffer for all items and one draw call per batch.
class WorldPainter {
public:
    WorldPainter();
    ~WorldPainter();

    void NextFrame() { m_meshes.NextFrame(); }
    // Clears the bound framebuffer and draws to it.
    void Draw(const View& view, glm::ivec2 size, const ShaderValues& globals, std::span<const DrawItem> items,
              GpuCache<GpuTexture, Texture>& textures);

private:
    // The state that all draw calls of one view share.
    struct DrawContext {
        const platform::View& View;
        const ShaderValues& Globals;
        float Aspect;
        GpuCache<GpuTexture, Texture>& Textures;
    };

    void Clear(const Material* sky, const DrawContext& context);
    void DrawPass(WorldQueue::Pass pass, const DrawContext& context);
    static void SetView(const ShaderProgram& program, const DrawContext& context);
    void DrawBatch(const WorldQueue::Batch& batch);
    void DrawSky(const Material& sky, const DrawContext& context);

    WorldQueue m_queue;
    GpuCache<GpuMesh, Mesh> m_meshes;
    ShaderVariants m_programs;
    ShaderVariants m_skyPrograms;
    GLuint m_instances = 0;
    GLuint m_emptyVertexArray = 0; // for the sky, whose shader generates its own vertices
};

} // namespace platform
