/*
 * Mirrors meshes and textures in OpenGL objects, which needs a current context. A mesh is compared
 * by version numbers, array by array, and only changed arrays are sent. A texture works as a
 * queue: its written regions are replayed in order into one OpenGL texture per layer, then dropped
 * from main memory. When the GPU side goes first, the pixels are read back into that queue, so a
 * later upload can rebuild the layers.
 */
#include "platform/drawing/driver/GpuCache.h"

#include "platform/drawing/driver/Attributes.h"

namespace platform {

GpuMesh::GpuMesh(const Mesh&) {
    glGenVertexArrays(1, &m_vertexArray);
    glGenBuffers(static_cast<GLsizei>(m_buffers.size()), m_buffers.data());
    glBindVertexArray(m_vertexArray);
    // The vertex array remembers this binding, so later index uploads only have to bind the vertex
    // array.
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, m_buffers[Mesh::Index]);
    for (const GLuint attribute :
         {MatrixAttribute, MatrixAttribute + 1, MatrixAttribute + 2, ItemTintAttribute, SurfaceAttribute}) {
        glEnableVertexAttribArray(attribute);
        // A divisor of 1 advances these attributes once per instance instead of once per vertex.
        glVertexAttribDivisor(attribute, 1);
    }
}

GpuMesh::~GpuMesh() {
    glDeleteBuffers(static_cast<GLsizei>(m_buffers.size()), m_buffers.data());
    glDeleteVertexArrays(1, &m_vertexArray);
}

bool GpuMesh::IsOutdated(const Mesh& mesh, Mesh::Array array) {
    // Also records the mesh's version, so a second call for the same change returns false.
    return std::exchange(m_versions[array], mesh.m_versions[array]) != mesh.m_versions[array];
}

template <class Item>
void GpuMesh::Upload(Mesh::Array array, const std::vector<Item>& items, GLint size, GLenum type) {
    // The values of `Mesh::Array` are the shader's attribute locations.
    const GLuint attribute = array;
    glBindVertexArray(m_vertexArray);
    if (items.empty()) {
        // With the array disabled, the shader reads the attribute's constant value for every
        // vertex, and the old buffer contents are not used.
        glDisableVertexAttribArray(attribute);
        return;
    }
    glBindBuffer(GL_ARRAY_BUFFER, m_buffers[array]);
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(items.size() * sizeof(Item)), items.data(),
                 GL_DYNAMIC_DRAW);
    // Bytes are normalised, so a colour byte of 255 reaches the shader as 1.0. Floats pass
    // unchanged.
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
    // Covers arrays that have no upload above. Otherwise a change to one of them would defeat the
    // early return on every later call.
    m_versions = mesh.m_versions;
}

GpuTexture::~GpuTexture() {
    // The lock fails once the texture is destroyed, and its pixels are then dropped. The read-back
    // has to come before the deletion below.
    if (const std::shared_ptr<Texture::Content> content = m_content.lock()) ReturnPixels(*content);
    glDeleteTextures(static_cast<GLsizei>(m_layers.size()), m_layers.data());
}

void GpuTexture::Update(const Texture& texture) {
    Texture::Content& content = *texture.m_content;
    // Held until the queue is cleared, so a region written meanwhile on another thread waits for
    // the next update and is not lost.
    const std::lock_guard lock(content.Mutex);
    for (const Texture::Region& region : content.Written) Upload(region, content);
    content.Written.clear();
    while (std::ssize(m_layers) < content.Layers) AddLayer(Pixels(content.Size), content.HasMipmaps);
}

void GpuTexture::Upload(const Texture::Region& region, const Texture::Content& content) {
    const auto& [pixels, corner, layer] = region;
    // A full-size region for the next new layer creates it directly, without first uploading a
    // blank one. Otherwise missing layers are filled with blanks: with 2 layers present, a write
    // to layer 4 adds 2, 3 and 4.
    if (layer == std::ssize(m_layers) && pixels.Size == content.Size)
        return AddLayer(pixels, content.HasMipmaps);
    while (std::ssize(m_layers) <= layer) AddLayer(Pixels(content.Size), content.HasMipmaps);
    Bind(layer);
    glTexSubImage2D(GL_TEXTURE_2D, 0, corner.x, corner.y, pixels.Size.x, pixels.Size.y, GL_RGBA,
                    GL_UNSIGNED_BYTE, pixels.Data.data());
    // The write above changes only level 0, so the smaller levels are rebuilt from it.
    if (content.HasMipmaps) glGenerateMipmap(GL_TEXTURE_2D);
}

void GpuTexture::AddLayer(const Pixels& pixels, bool hasMipmaps) {
    glGenTextures(1, &m_layers.emplace_back());
    Bind(m_layers.size() - 1);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, hasMipmaps ? GL_LINEAR_MIPMAP_LINEAR : GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, pixels.Size.x, pixels.Size.y, 0, GL_RGBA, GL_UNSIGNED_BYTE,
                 pixels.Data.data());
    if (hasMipmaps) glGenerateMipmap(GL_TEXTURE_2D);
}

void GpuTexture::ReturnPixels(Texture::Content& content) const {
    const std::lock_guard lock(content.Mutex);
    std::vector<Texture::Region> regions;
    for (const GLuint layer : m_layers) {
        glBindTexture(GL_TEXTURE_2D, layer);
        // The size is read before the element is added, so the regions are numbered 0, 1, 2 like
        // the layers. In that order, each one takes the direct path in `Upload` when replayed into
        // a new object.
        Pixels& pixels =
            regions.emplace_back(Pixels(content.Size), glm::ivec2(0), int(regions.size())).Pixels;
        glGetTexImage(GL_TEXTURE_2D, 0, GL_RGBA, GL_UNSIGNED_BYTE, pixels.Data.data());
    }
    // These go after the full layers, which would otherwise overwrite them when replayed.
    std::ranges::move(content.Written, std::back_inserter(regions)); // written since the last drawing
    content.Written = std::move(regions);
}

} // namespace platform
