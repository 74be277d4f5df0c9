#pragma once

#include <span>
#include <vector>

#include "platform/drawing/Renderer.h"

namespace platform {

// Culls a frame's draw items, sorts the visible ones into draw order and groups them into batches. Each batch
// is one instanced draw call.
class WorldQueue {
public:
    // The per-instance data of one item, as the shader reads it.
    struct Instance {
        std::array<glm::vec4, 3> Rows; // of the local-to-world matrix
        uint32_t Tint;
        std::array<uint8_t, 4> Surface; // 0 or 255 each, as the shader names them
    };
    enum class Pass {
        Opaque,
        Backdrop,
        Hazy,   // opaque items through which fog shows the sky
        Blended // also opaque items that are fading away
    };
    struct Batch {
        Pass RenderPass;
        const platform::Mesh* Mesh;
        const platform::Material* Material;
        bool IsMirrored; // the matrix reverses the winding order
        uint32_t First;
        uint32_t Count;
    };

    // The pass of an item that neither fades nor is hazy.
    static Pass PassOf(const Material& material);
    // `bend` is the global _Bend, or zero while bending is disabled.
    void Fill(const View& view, float aspect, const glm::vec4& bend, float fogStart,
              std::span<const DrawItem> items);

    std::span<const Instance> Instances() const { return m_instances; }
    std::span<const Batch> Batches() const { return m_batches; }
    // Returns the material of the item that uses the sky shader, or null if there is none.
    const Material* Sky() const { return m_sky; }

private:
    struct Entry {
        uint64_t SortKey;
        uint32_t Item;
        Pass RenderPass;
        bool IsMirrored;
        bool IsHazy;
        float Presence; // 0 to 1: how much is left of a fading item
    };

    void AddInstances(const DrawItem& item, const Entry& entry);

    std::vector<Entry> m_entries;
    std::vector<Instance> m_instances;
    std::vector<Batch> m_batches;
    const Material* m_sky = nullptr;
};

} // namespace platform
