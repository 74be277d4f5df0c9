#pragma once

#include "platform/drawing/InterfaceList.h"
#include "platform/drawing/driver/GpuCache.h"
#include "platform/drawing/driver/ShaderProgram.h"

namespace platform {

// Draws an `InterfaceList` from one vertex buffer, with one draw call for each change of texture, layer,
// material or clip rectangle.
class InterfacePainter {
public:
    InterfacePainter();
    ~InterfacePainter();

    void CompileShaders();
    void Draw(const InterfaceList& list, const glm::mat4& pixelsToClip,
              GpuCache<GpuTexture, Texture>& textures);
    // Draws the last list again.
    void Redraw(GpuCache<GpuTexture, Texture>& textures);

private:
    ShaderProgram& ProgramFor(const Material* material);
    void Reserve(size_t quads);

    GLuint m_vertexArray = 0;
    GLuint m_vertices = 0;
    GLuint m_indices = 0;
    size_t m_reserved = 0; // quads in the index buffer
    // Of the last list, whose vertices are still in the buffer.
    std::vector<InterfaceList::Batch> m_batches;
    glm::mat4 m_pixelsToClip{1};
    ShaderProgram m_plain, m_greyscale, m_chevrons;
};

} // namespace platform
