#include "platform/drawing/driver/GpuCache.h"

#include "platform/drawing/driver/Attributes.h"

namespace platform {

GpuMesh::GpuMesh(const Mesh&) {
    glGenVertexArrays(1, &m_vertexArray);
    glGenBuffers(static_cast<GLsizei>(m_buffers.size()), m_buffers.data());
    glBindVertexArray(m_vertexArray);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, m_buffers[Mesh::Index]);
    for (const GLuint attribute :
         {MatrixAttribute, MatrixAttribute + 1, MatrixAttribute + 2, ItemTintAttribute, SurfaceAttribute}) {
        glEnableVertexAttribArray(attribute);
        glVertexAttribDivisor(attribute, 1);
    }
}

GpuMesh::~GpuMesh() {
    glDeleteBuffers(static_cast<GLsizei>(m_buffers.size()), m_buffers.data());
    glDeleteVertexArrays(1, &m_vertexArray);
}

bool GpuMesh::IsOutdated(const Mesh& mesh, Mesh::Array array) {
    return std::exchange(m_versions[array], mesh.m_versions[array]) != mesh.m_versions[array];
}

template <class Item>
void GpuMesh::Upload(Mesh::Array array, const std::vector<Item>& items, GLint size, GLenum type) {
    // The values of `Mesh::Array` are the shader's attribute locations.
    const GLuint attribute = array;
    glBindVertexArray(m_vertexArray);
    if (items.empty()) {
        glDisableVertexAttribArray(attribute);
        return;
    }
    glBindBuffer(GL_ARRAY_BUFFER, m_buffers[array]);
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(items.size() * sizeof(Item)), items.data(),
                 GL_DYNAMIC_DRAW);
    glVertexAttribPointer(attribute, size, type, type == GL_UNSIGNED_BYTE, sizeof(Item), nullptr);
    glEnableVertexAttribArray(attribute);
}

void GpuMesh::Update(const Mesh& mesh) {
    if (m_versions == mesh.m_versions) return;
    if (IsOutdated(mesh, Mesh::Position)) Upload(Mesh::Position, mesh.m_positions, 3, GL_FLOAT);
    if (IsOutdated(mesh, Mesh::Normal)) Upload(Mesh::Normal, mesh.m_normals, 3, GL_FLOAT);
    if (IsOutdated(mesh, Mesh::Tint)) Upload(Mesh::Tint, mesh.m_colors, 4, GL_UNSIGNED_BYTE);
    if (IsOutdated(mesh, Mesh::FirstChannel)) Upload(Mesh::FirstChannel, mesh.m_coordinates[0], 2, GL_FLOAT);
    if (IsOutdated(mesh, Mesh::Index)) {
        glBindVertexArray(m_vertexArray);
        glBufferData(GL_ELEMENT_ARRAY_BUFFER,
                     static_cast<GLsizeiptr>(mesh.m_triangles.size() * sizeof(uint32_t)),
                     mesh.m_triangles.data(), GL_DYNAMIC_DRAW);
        m_indexCount = static_cast<GLsizei>(mesh.m_triangles.size());
    }
    m_versions = mesh.m_versions;
}

GpuTexture::GpuTexture(const Texture& texture) {
    glGenTextures(1, &m_texture);
    Bind();
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MIN_FILTER,
                    texture.m_hasMipmaps ? GL_LINEAR_MIPMAP_LINEAR : GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
}

GpuTexture::~GpuTexture() { glDeleteTextures(1, &m_texture); }

void GpuTexture::Update(const Texture& texture) {
    const std::lock_guard lock(texture.m_mutex);
    if (m_layers == texture.m_layers.size() && m_changes == texture.m_changes.size()) return;
    Bind();
    if (m_layers != texture.m_layers.size()) {
        UploadAll(texture);
    } else {
        glPixelStorei(GL_UNPACK_ROW_LENGTH, texture.m_size.x);
        for (; m_changes < texture.m_changes.size(); ++m_changes) {
            const auto& [layer, low, high] = texture.m_changes[m_changes];
            glTexSubImage3D(GL_TEXTURE_2D_ARRAY, 0, low.x, low.y, layer, high.x - low.x, high.y - low.y, 1,
                            GL_RGBA, GL_UNSIGNED_BYTE,
                            &texture.m_layers[layer].Data[size_t(low.y) * texture.m_size.x + low.x]);
        }
        glPixelStorei(GL_UNPACK_ROW_LENGTH, 0);
    }
    if (texture.m_hasMipmaps) glGenerateMipmap(GL_TEXTURE_2D_ARRAY);
}

void GpuTexture::UploadAll(const Texture& texture) {
    m_layers = texture.m_layers.size();
    m_changes = texture.m_changes.size();
    const glm::ivec2 size = texture.m_size;
    glTexImage3D(GL_TEXTURE_2D_ARRAY, 0, GL_RGBA8, size.x, size.y, static_cast<GLsizei>(m_layers), 0, GL_RGBA,
                 GL_UNSIGNED_BYTE, nullptr);
    for (size_t i = 0; i < m_layers; ++i) {
        glTexSubImage3D(GL_TEXTURE_2D_ARRAY, 0, 0, 0, static_cast<GLint>(i), size.x, size.y, 1, GL_RGBA,
                        GL_UNSIGNED_BYTE, texture.m_layers[i].Data.data());
    }
}

} // namespace platform
