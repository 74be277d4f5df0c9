/*
 * Gathers the visible graphics as a flat sequence of parts, compares it with the parts of the
 * current draw list, and rebuilds the list only if something differs. Parts refer to their quads
 * by address, so a change inside the quads is invisible to that comparison and is reported through
 * `m_hasChanged` instead. PrepareSubtree() merely queues a tree in engine state; the next Paint()
 * builds its quads before it gathers the parts.
 */
#include "platform/interface/CanvasPainter.h"

#include "platform/drawing/pictures/Atlas.h"
#include "platform/drawing/pictures/Workers.h"
#include "platform/interface/Image.h"
#include "platform/interface/Rectangle.h"
#include "platform/objects/Engine.h"
#include "platform/objects/Object.h"

namespace platform {
namespace {

struct TreesToPrepare {
    std::vector<Ref<Object>> Roots;
    // A large picture is rasterised in two steps, a preview and the full size, so it takes several frames.
    std::vector<Ref<Image>> UnfinishedImages;
};

} // namespace

void CanvasPainter::PrepareSubtree(Object& root) { Engine::State<TreesToPrepare>().Roots.push_back(&root); }

void CanvasPainter::PrepareRequestedTrees() {
    // Returns true if the graphic had to be rebuilt.
    const auto prepare = [this](Graphic& graphic) {
        bool hasChanged = false;
        if (const auto* rectangle = graphic.Get<Rectangle>())
            graphic.FinalQuads(*rectangle, Canvas::PixelsPerUnit(), hasChanged);
        // If the graphic is also visible, AddParts() finds its quads already built and sees no
        // change, so the change must be recorded here.
        m_hasChanged |= hasChanged;
        return hasChanged;
    };
    TreesToPrepare& trees = Engine::State<TreesToPrepare>();
    // An image reports a change on each call until its quads are final, so it leaves the list at
    // the first call that finds nothing to rebuild.
    std::erase_if(trees.UnfinishedImages,
                  [&](const Ref<Image>& image) { return !image || !prepare(*image); });
    for (const Ref<Object>& root : std::exchange(trees.Roots, {})) {
        if (!root) continue;
        for (Graphic* graphic : root->GetAllInSubtree<Graphic>(Object::Include::Inactive)) {
            prepare(*graphic);
            if (auto* image = graphic->Get<Image>()) trees.UnfinishedImages.push_back(image);
        }
    }
}

const InterfaceList& CanvasPainter::Paint() {
    // This comes before any quads are built, because they depend on the atlas texture, which a
    // reset replaces.
    Atlas::Get().ResetIfFull();
    // If a part was moving, one more rebuild is needed even when all parts are equal now, or the
    // part would stay unsnapped.
    m_hasChanged = m_hasMoved;
    PrepareRequestedTrees();
    GatherParts();
    // Wait for missing pictures. The player will not notice a late frame, but would notice text that appears
    // before its panel.
    if (m_isWaitingForPictures) {
        Workers::Get().Wait();
        // `m_hasChanged` is kept from the first pass, since quads that were rebuilt there no
        // longer count as new here.
        GatherParts();
    }
    if (!m_hasChanged && m_parts == m_painted) return m_list;

    m_list.Clear();
    m_clip = Area::Everywhere();
    m_hasMoved = false;
    for (std::size_t i = 0; i < m_parts.size(); ++i) {
        const Part& part = m_parts[i];
        // Parts are matched by index. After an insertion the later parts meet different quads, so
        // they count as new rather than moving.
        const Part* before = i < m_painted.size() ? &m_painted[i] : nullptr;
        // A moving part is not snapped to pixels, so it moves smoothly. It is snapped again when it stops.
        const bool moves = before && before->Quads == part.Quads && before->Placement != part.Placement;
        m_hasMoved |= moves;
        SetClip(part.Clip);
        m_list.Add(*part.Quads, part.Placement, part.Tint, !moves, part.Material);
    }
    std::swap(m_painted, m_parts);
    return m_list;
}

// Keeps at most one clip pushed. The areas arrive already intersected with those of the ancestors,
// so the old clip is popped before the new one is pushed.
void CanvasPainter::SetClip(const Area& clip) {
    if (clip == m_clip) return;
    if (m_clip != Area::Everywhere()) m_list.PopClip();
    if (clip != Area::Everywhere()) m_list.PushClip(clip.Min, clip.Max);
    m_clip = clip;
}

void CanvasPainter::GatherParts() {
    m_parts.clear();
    m_isWaitingForPictures = false;
    Canvas::VisitAll(
        [this](Graphic& graphic, const InheritedState& inherited) { AddParts(graphic, inherited); });
}

void CanvasPainter::AddParts(Graphic& graphic, const InheritedState& inherited) {
    const auto* rectangle = graphic.Get<Rectangle>();
    const Color tint = graphic.FinalTint() * inherited.Tint;
    // Leaving before FinalQuads() means that a fully transparent graphic neither builds quads nor
    // makes the frame wait.
    if (!rectangle || tint.A <= 0) return;
    const InterfaceQuads& quads = graphic.FinalQuads(*rectangle, Canvas::PixelsPerUnit(), m_hasChanged);
    // This must precede the check for empty quads, because a graphic that waits for its picture
    // has none.
    m_isWaitingForPictures |= graphic.IsWaitingForPicture();
    if (quads.Vertices.empty()) return;

    const Material* material = graphic.material ? &graphic.material->ForDrawing() : inherited.Material;
    glm::mat3x2 placement = inherited.Canvas->ToPixels(graphic.Owner());
    // The quads are relative to the bottom left corner of the rectangle, so the origin moves
    // there.
    placement[2] = placement * glm::vec3(rectangle->LocalArea().Min, 1);
    // The edge is the same quads again, added first so that it lies behind. At 2 pixels per unit,
    // a depth of 8 puts it 16 pixels below.
    if (const Picture::Edge edge = graphic.BottomEdge(); edge.Depth > 0) {
        glm::mat3x2 below = placement;
        below[2] = placement * glm::vec3(0, -edge.Depth, 1);
        AddPart(quads, material, below, inherited.EdgeOffset, tint * edge.Tint, inherited.Clip);
    }
    AddPart(quads, material, placement, inherited.Offset, tint, inherited.Clip);
}

void CanvasPainter::AddPart(const InterfaceQuads& quads, const Material* material, glm::mat3x2 placement,
                            const glm::vec2& offset, const Color& tint, const Area& clip) {
    placement[2] += offset;
    m_parts.push_back({&quads, material, placement, tint, clip});
}

} // namespace platform
