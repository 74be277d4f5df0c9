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

GpuTexture::~GpuTexture() { glDeleteTextures(static_cast<GLsizei>(m_layers.size()), m_layers.data()); }

void GpuTexture::Update(const Texture& texture) {
    const std::lock_guard lock(texture.m_mutex);
    for (; m_changes < texture.m_changes.size(); ++m_changes) {
        // A new layer is uploaded whole, with its changes.
        const Texture::Change& change = texture.m_changes[m_changes];
        if (change.Layer < std::ssize(m_layers)) UploadChange(texture, change);
    }
    while (m_layers.size() < texture.m_layers.size()) UploadNextLayer(texture);
}

void GpuTexture::UploadChange(const Texture& texture, const Texture::Change& change) const {
    const auto& [layer, low, high] = change;
    Bind(layer);
    glPixelStorei(GL_UNPACK_ROW_LENGTH, texture.m_size.x);
    glTexSubImage2D(GL_TEXTURE_2D, 0, low.x, low.y, high.x - low.x, high.y - low.y, GL_RGBA, GL_UNSIGNED_BYTE,
                    &texture.m_layers[layer].Data[size_t(low.y) * texture.m_size.x + low.x]);
    glPixelStorei(GL_UNPACK_ROW_LENGTH, 0);
    if (texture.m_hasMipmaps) glGenerateMipmap(GL_TEXTURE_2D);
}

void GpuTexture::UploadNextLayer(const Texture& texture) {
    const size_t layer = m_layers.size();
    glGenTextures(1, &m_layers.emplace_back());
    Bind(layer);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER,
                    texture.m_hasMipmaps ? GL_LINEAR_MIPMAP_LINEAR : GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, texture.m_size.x, texture.m_size.y, 0, GL_RGBA, GL_UNSIGNED_BYTE,
                 texture.m_layers[layer].Data.data());
    if (texture.m_hasMipmaps) glGenerateMipmap(GL_TEXTURE_2D);
}

} // namespace platform
