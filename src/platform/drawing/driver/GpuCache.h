#pragma once

#include <array>
#include <unordered_map>

#include <epoxy/gl.h>

#include "platform/drawing/Mesh.h"
#include "platform/drawing/Texture.h"

namespace platform {

// The vertex array and the buffers of a mesh on the GPU.
class GpuMesh {
public:
    explicit GpuMesh(const Mesh& mesh);
    ~GpuMesh();

    void Update(const Mesh& mesh);
    void Bind() const { glBindVertexArray(m_vertexArray); }
    GLsizei IndexCount() const { return m_indexCount; }
    bool CanEvict() const { return true; } // the mesh still has its data

    static uint64_t IdOf(const Mesh& mesh) { return mesh.m_id.Value(); }

private:
    bool IsOutdated(const Mesh& mesh, Mesh::Array array);
    template <class Item>
    void Upload(Mesh::Array array, const std::vector<Item>& items, GLint size, GLenum type);

    GLuint m_vertexArray = 0;
    std::array<GLuint, Mesh::ArrayCount> m_buffers{};
    std::array<uint32_t, Mesh::ArrayCount> m_versions{};
    GLsizei m_indexCount = 0;
};

// The OpenGL textures of a `Texture`, one for each layer. An array texture cannot grow, so a new layer would
// upload all the others again.
class GpuTexture {
public:
    explicit GpuTexture(const Texture& texture) : m_content(texture.m_content) {}
    ~GpuTexture(); // gives the pixels back to a texture that still exists

    void Update(const Texture& texture);
    void Bind(size_t layer = 0) const { glBindTexture(GL_TEXTURE_2D, m_layers[layer]); }
    bool CanEvict() const { return m_content.expired(); } // otherwise the pixels are only here

    static uint64_t IdOf(const Texture& texture) { return texture.m_id.Value(); }

private:
    void Upload(const Texture::Region& region, const Texture::Content& content);
    void AddLayer(const Pixels& pixels, bool hasMipmaps);
    void ReturnPixels(Texture::Content& content) const;

    std::weak_ptr<Texture::Content> m_content;
    std::vector<GLuint> m_layers;
};

// Caches the GPU objects of all meshes or all textures. An entry that was not drawn for some seconds is
// evicted, because its resource may have been destroyed. If a mesh is drawn later, it is uploaded again.
template <class GpuObject, class Resource>
class GpuCache {
public:
    const GpuObject& Find(const Resource& resource) {
        const auto found = m_entries.try_emplace(GpuObject::IdOf(resource), resource).first;
        found->second.Object.Update(resource);
        found->second.LastFrame = m_frame;
        return found->second.Object;
    }

    void NextFrame() {
        constexpr uint32_t evictionFrames = 600;
        if (++m_frame % evictionFrames != 0) return;
        std::erase_if(m_entries, [this](const auto& entry) {
            return m_frame - entry.second.LastFrame > evictionFrames && entry.second.Object.CanEvict();
        });
    }

private:
    struct Entry {
        explicit Entry(const Resource& resource) : Object(resource) {}
        GpuObject Object;
        uint32_t LastFrame = 0;
    };
    std::unordered_map<uint64_t, Entry> m_entries;
    uint32_t m_frame = 1;
};

} // namespace platform
