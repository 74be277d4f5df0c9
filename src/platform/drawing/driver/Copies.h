#pragma once

#include <array>
#include <unordered_map>

#include <epoxy/gl.h>

#include "platform/drawing/Mesh.h"
#include "platform/drawing/Texture.h"

namespace platform {

// The driver's copy of a mesh: its buffers, and how they are read.
class MeshCopy {
public:
    explicit MeshCopy(const Mesh& mesh);
    ~MeshCopy();

    void Renew(const Mesh& mesh);
    void Bind() const { glBindVertexArray(m_reading); }
    GLsizei IndexCount() const { return m_indexCount; }

    static uint64_t IdOf(const Mesh& mesh) { return mesh.m_id.Value(); }

private:
    bool IsOutdated(const Mesh& mesh, Mesh::Array array);
    template <class Item>
    void Send(Mesh::Array array, const std::vector<Item>& items, GLint size, GLenum type);

    GLuint m_reading = 0;
    std::array<GLuint, Mesh::ArrayCount> m_buffers{};
    std::array<uint32_t, Mesh::ArrayCount> m_versions{};
    GLsizei m_indexCount = 0;
};

class TextureCopy {
public:
    explicit TextureCopy(const Texture& texture);
    ~TextureCopy();

    void Renew(const Texture& texture);
    void Bind() const { glBindTexture(GL_TEXTURE_2D_ARRAY, m_texture); }

    static uint64_t IdOf(const Texture& texture) { return texture.m_id.Value(); }

private:
    void SendAll(const Texture& texture);

    GLuint m_texture = 0;
    size_t m_layers = 0;
    size_t m_changes = 0; // how many of the texture's changes it has
};

// The copies of all resources of one kind. What was not drawn for some seconds is given back: its resource
// may be gone, or come into view again and be sent anew.
template <class Copy, class Resource>
class Copies {
public:
    const Copy& Find(const Resource& resource) {
        const auto place = m_held.try_emplace(Copy::IdOf(resource), resource).first;
        place->second.Current.Renew(resource);
        place->second.LastFrame = m_frame;
        return place->second.Current;
    }

    void NextFrame() {
        constexpr uint32_t patience = 600;
        if (++m_frame % patience != 0) return;
        std::erase_if(m_held,
                      [this](const auto& held) { return m_frame - held.second.LastFrame > patience; });
    }

private:
    struct Held {
        explicit Held(const Resource& resource) : Current(resource) {}
        Copy Current;
        uint32_t LastFrame = 0;
    };
    std::unordered_map<uint64_t, Held> m_held;
    uint32_t m_frame = 1;
};

} // namespace platform
