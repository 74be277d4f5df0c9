#pragma once

#include "platform/drawing/InterfaceList.h"
#include "platform/drawing/driver/Copies.h"
#include "platform/drawing/driver/ShaderProgram.h"

namespace platform {

// Sends an interface list to the driver: one buffer, and one call for each change of texture, material or
// clip.
class InterfacePainter {
public:
    InterfacePainter();
    ~InterfacePainter();

    void Draw(const InterfaceList& list, const glm::mat4& pixelsToClip,
              Copies<TextureCopy, Texture>& textures);

private:
    const ShaderProgram& ProgramFor(const Material* material);
    void Reserve(size_t quads);

    GLuint m_reading = 0;
    GLuint m_vertices = 0;
    GLuint m_indices = 0;
    size_t m_reserved = 0;                                    // pieces that the indices reach
    std::array<std::unique_ptr<ShaderProgram>, 3> m_programs; // plain, greyscale, chevrons
};

} // namespace platform
