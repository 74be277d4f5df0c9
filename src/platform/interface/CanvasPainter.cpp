#include "platform/interface/CanvasPainter.h"

#include "platform/drawing/pictures/Atlas.h"
#include "platform/drawing/pictures/Workers.h"
#include "platform/interface/Graphic.h"
#include "platform/interface/Rectangle.h"
#include "platform/objects/Object.h"

namespace platform {

const InterfaceList& CanvasPainter::Paint() {
    Atlas::Get().Tidy();
    m_hasChanged = m_hasMoved;
    GatherParts();
    // A frame that comes late is not seen; a page whose texts come before their panels is.
    if (m_lacksPictures) {
        Workers::Get().Wait();
        GatherParts();
    }
    if (!m_hasChanged && m_parts == m_painted) return m_list;

    m_list.Clear();
    m_hasMoved = false;
    for (std::size_t i = 0; i < m_parts.size(); ++i) {
        const Part& part = m_parts[i];
        const Part* before = i < m_painted.size() ? &m_painted[i] : nullptr;
        // What moves slides between the pixels, and is sharp again as soon as it stands.
        const bool moves = before && before->Shape == part.Shape && before->Placement != part.Placement;
        m_hasMoved |= moves;
        m_list.Add(*part.Shape, part.Placement, part.Tint, !moves, part.Look);
    }
    std::swap(m_painted, m_parts);
    return m_list;
}

void CanvasPainter::GatherParts() {
    m_parts.clear();
    m_lacksPictures = false;
    Canvas::VisitAll([this](Graphic& graphic, const Surroundings& around) { AddParts(graphic, around); });
}

void CanvasPainter::AddParts(Graphic& graphic, const Surroundings& around) {
    const auto* rectangle = graphic.Get<Rectangle>();
    const Colour tint = graphic.Tint() * around.Tint;
    if (!rectangle || tint.A <= 0) return;
    const InterfacePieces& shape = graphic.Shape(rectangle->Size(), Canvas::PixelsPerUnit(), m_hasChanged);
    m_lacksPictures |= graphic.IsBeingDrawn();
    if (shape.Vertices.empty()) return;

    const Material* look = graphic.m_material ? graphic.m_material.get() : around.Look;
    glm::mat3x2 placement = around.On->ToPixels(graphic.Owner());
    placement[2] = placement * glm::vec3(rectangle->Own().Low, 1);
    if (const Picture::Edge edge = graphic.Edge(); edge.Depth > 0) {
        glm::mat3x2 below = placement;
        below[2] = placement * glm::vec3(0, -edge.Depth, 1);
        AddPart(shape, look, below, around.EdgeShift, tint * edge.Tint);
    }
    AddPart(shape, look, placement, around.Shift, tint);
}

void CanvasPainter::AddPart(const InterfacePieces& shape, const Material* look, glm::mat3x2 placement,
                            const glm::vec2& shift, const Colour& tint) {
    placement[2] += shift;
    m_parts.push_back({&shape, look, placement, tint});
}

} // namespace platform
