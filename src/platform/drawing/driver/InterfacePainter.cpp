/*
 * Draws the quads of an interface list with one vertex array and three programs built from the
 * same pair of sources. `Draw` uploads the vertices, copies the batches and the matrix, and passes
 * on to `Redraw`, which can run again later from those copies and the buffer. The textures and
 * materials that the batches point to must still exist then. Batches carry no start position, so
 * their order must match the order of the quads in the buffer.
 */
#include "platform/drawing/driver/InterfacePainter.h"

#include <optional>

#include "platform/drawing/Material.h"
#include "platform/drawing/driver/Shaders.h"

namespace platform {

// A GL context must be current here. The vertex array records the index buffer and the attribute
// layout, so later calls just bind it. The programs are not compiled yet.
InterfacePainter::InterfacePainter()
    : m_plain("", InterfaceVertexShader, InterfaceFragmentShader),
      m_greyscale("#define GREYSCALE\n", InterfaceVertexShader, InterfaceFragmentShader),
      m_chevrons("#define CHEVRONS\n", InterfaceVertexShader, InterfaceFragmentShader) {
    using Vertex = InterfaceList::Vertex;
    glGenVertexArrays(1, &m_vertexArray);
    glGenBuffers(1, &m_vertices);
    glGenBuffers(1, &m_indices);
    glBindVertexArray(m_vertexArray);
    glBindBuffer(GL_ARRAY_BUFFER, m_vertices);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, m_indices);
    // Byte attributes are normalised, so a tint byte of 255 reaches the shader as 1.0. The
    // attribute numbers are the layout locations in `InterfaceVertexShader`.
    const auto read = [](GLuint attribute, GLint count, GLenum type, size_t offset) {
        glVertexAttribPointer(attribute, count, type, type == GL_UNSIGNED_BYTE, sizeof(Vertex),
                              reinterpret_cast<const void*>(offset));
        glEnableVertexAttribArray(attribute);
    };
    read(0, 2, GL_FLOAT, offsetof(Vertex, Position));
    read(1, 2, GL_FLOAT, offsetof(Vertex, Coordinates));
    read(2, 2, GL_FLOAT, offsetof(Vertex, SecondCoordinates));
    read(3, 4, GL_UNSIGNED_BYTE, offsetof(Vertex, Tint));
}

InterfacePainter::~InterfacePainter() {
    glDeleteBuffers(1, &m_vertices);
    glDeleteBuffers(1, &m_indices);
    glDeleteVertexArrays(1, &m_vertexArray);
}

void InterfacePainter::CompileShaders() {
    for (ShaderProgram* program : {&m_plain, &m_greyscale, &m_chevrons}) program->Compile();
}

void InterfacePainter::Draw(const InterfaceList& list, const glm::mat4& pixelsToClip,
                            GpuCache<GpuTexture, Texture>& textures) {
    // Stored before the test for an empty list, so that a later `Redraw` shows nothing instead of
    // the previous list.
    m_batches = list.m_batches;
    m_pixelsToClip = pixelsToClip;
    if (m_batches.empty()) return;
    glBindVertexArray(m_vertexArray);
    glBindBuffer(GL_ARRAY_BUFFER, m_vertices);
    glBufferData(GL_ARRAY_BUFFER,
                 static_cast<GLsizeiptr>(list.m_vertices.size() * sizeof(InterfaceList::Vertex)),
                 list.m_vertices.data(), GL_STREAM_DRAW);
    // Needs the vertex array bound above, because its index buffer is the one that gets written.
    Reserve(list.m_vertices.size() / 4);
    Redraw(textures);
}

void InterfacePainter::Redraw(GpuCache<GpuTexture, Texture>& textures) {
    glBindVertexArray(m_vertexArray);
    glEnable(GL_BLEND);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    glEnable(GL_SCISSOR_TEST);
    // Counts quads, not indices. After a batch of 3 quads the next one starts at index 18, which
    // is byte 72.
    size_t first = 0;
    // Starts empty, which differs even from a null material, so the first batch selects a program
    // in any case.
    std::optional<const Material*> material;
    for (const InterfaceList::Batch& batch : m_batches) {
        if (material != batch.Material) {
            material = batch.Material;
            ShaderProgram& program = ProgramFor(batch.Material);
            program.Use();
            program.Apply(batch.Material ? &batch.Material->Values : nullptr, {});
            glUniformMatrix4fv(program.Find("pixelsToClip"), 1, GL_FALSE, &m_pixelsToClip[0].x);
        }
        textures.Find(*batch.Texture).Bind(batch.Layer);
        const glm::ivec2 size = batch.ClipRect.Max - batch.ClipRect.Min;
        glScissor(batch.ClipRect.Min.x, batch.ClipRect.Min.y, size.x, size.y);
        glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(batch.QuadCount * 6), GL_UNSIGNED_INT,
                       reinterpret_cast<const void*>(first * 6 * sizeof(uint32_t)));
        first += batch.QuadCount;
    }
    glDisable(GL_SCISSOR_TEST);
    glDisable(GL_BLEND);
}

ShaderProgram& InterfacePainter::ProgramFor(const Material* material) {
    if (material && material->Kind == Material::Shader::Greyscale) return m_greyscale;
    if (material && material->Kind == Material::Shader::Chevrons) return m_chevrons;
    return m_plain;
}

// All quads have the same index pattern, so the index buffer is only written when it grows.
void InterfacePainter::Reserve(size_t quads) {
    if (quads <= m_reserved) return;
    // Doubling keeps rewrites rare: with 100 reserved, a need for 101 gives 200, and a need for
    // 500 gives 500.
    m_reserved = std::max(quads, m_reserved * 2);
    std::vector<uint32_t> indices;
    indices.reserve(m_reserved * 6);
    for (uint32_t corner = 0; corner < m_reserved * 4; corner += 4) {
        // The second quad gives 4, 5, 6 and 4, 6, 7, so the corners must run around the edge.
        indices.insert(indices.end(), {corner, corner + 1, corner + 2, corner, corner + 2, corner + 3});
    }
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(indices.size() * sizeof(uint32_t)),
                 indices.data(), GL_STATIC_DRAW);
}

} // namespace platform
