#include "platform/interface/CanvasPainter.h"

#include "platform/drawing/pictures/Atlas.h"
#include "platform/drawing/pictures/Workers.h"
#include "platform/interface/Graphic.h"
#include "platform/interface/Rectangle.h"
#include "platform/objects/Object.h"

namespace platform {

const InterfaceList& CanvasPainter::Paint() {
    Atlas::Get().ResetIfFull();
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
    Canvas::VisitAll(
        [this](Graphic& graphic, const InheritedState& inherited) { AddParts(graphic, inherited); });
}

void CanvasPainter::AddParts(Graphic& graphic, const InheritedState& inherited) {
    const auto* rectangle = graphic.Get<Rectangle>();
    const Color tint = graphic.Tint() * inherited.Tint;
    if (!rectangle || tint.A <= 0) return;
    const InterfaceQuads& shape = graphic.Quads(rectangle->Size(), Canvas::PixelsPerUnit(), m_hasChanged);
    m_lacksPictures |= graphic.IsWaitingForPicture();
    if (shape.Vertices.empty()) return;

    const Material* look = graphic.material ? graphic.material.get() : inherited.Material;
    glm::mat3x2 placement = inherited.Canvas->ToPixels(graphic.Owner());
    placement[2] = placement * glm::vec3(rectangle->LocalArea().Min, 1);
    if (const Picture::Edge edge = graphic.BottomEdge(); edge.Depth > 0) {
        glm::mat3x2 below = placement;
        below[2] = placement * glm::vec3(0, -edge.Depth, 1);
        AddPart(shape, look, below, inherited.EdgeOffset, tint * edge.Tint);
    }
    AddPart(shape, look, placement, inherited.Offset, tint);
}

void CanvasPainter::AddPart(const InterfaceQuads& shape, const Material* look, glm::mat3x2 placement,
                            const glm::vec2& shift, const Color& tint) {
    placement[2] += shift;
    m_parts.push_back({&shape, look, placement, tint});
}

} // namespace platform
