#pragma once

#include "platform/drawing/driver/Copies.h"
#include "platform/drawing/driver/Programs.h"
#include "platform/drawing/driver/WorldQueue.h"

namespace platform {

// Sends what a view sees to the driver: one buffer for all things, and one call for each run of equal ones.
class WorldPainter {
public:
    WorldPainter();
    ~WorldPainter();

    void NextFrame() { m_meshes.NextFrame(); }
    // Onto what is bound, which has been cleared.
    void Draw(const View& view, glm::ivec2 size, const ShaderValues& globals, std::span<const DrawItem> items,
              Copies<TextureCopy, Texture>& textures);

    // For programs that make up their corners themselves.
    GLuint NoVertices() const { return m_noVertices; }

private:
    // What holds for the whole picture.
    struct Sight {
        const View& Seen;
        const ShaderValues& Globals;
        float Aspect;
        Copies<TextureCopy, Texture>& Textures;
    };

    void DrawPass(WorldQueue::Pass pass, const Sight& sight);
    static void SetView(const ShaderProgram& program, const Sight& sight);
    void DrawRun(const WorldQueue::Run& run);
    void DrawSky(const Material& sky, const Sight& sight);

    WorldQueue m_queue;
    Copies<MeshCopy, Mesh> m_meshes;
    Programs m_programs;
    Programs m_skyPrograms;
    GLuint m_instances = 0;
    GLuint m_noVertices = 0;
};

} // namespace platform
