#pragma once

#include <span>
#include <vector>

#include "platform/drawing/Renderer.h"

namespace platform {

// What of a frame's list can be seen, in the order in which it is drawn, cut into runs that the driver draws
// in one call each.
class WorldQueue {
public:
    // One thing as the shader reads it.
    struct Instance {
        std::array<glm::vec4, 3> Rows; // of its matrix
        uint32_t Tint;
        std::array<uint8_t, 4> Surface; // how far it is lit, hazy, bent and glowing: 0 or 255
    };
    enum class Pass { Solid, Backdrop, Blended };
    struct Run {
        Pass Stage;
        const Mesh* Shape;
        const Material* Look;
        bool IsMirrored; // its matrix turns the triangles over
        uint32_t First;
        uint32_t Count;
    };

    // `bend` is the global value, or zero while nothing bends.
    void Fill(const View& view, float aspect, const glm::vec4& bend, std::span<const DrawItem> items);

    std::span<const Instance> Instances() const { return m_instances; }
    std::span<const Run> Runs() const { return m_runs; }
    // What the things were to stand before, if any was a sky.
    const Material* Sky() const { return m_sky; }

private:
    struct Entry {
        uint64_t Order;
        uint32_t Item;
        Pass Stage;
        bool IsMirrored;
    };

    std::vector<Entry> m_entries;
    std::vector<Instance> m_instances;
    std::vector<Run> m_runs;
    const Material* m_sky = nullptr;
};

} // namespace platform
