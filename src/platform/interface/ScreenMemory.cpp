#include "platform/interface/ScreenMemory.h"

#include "platform/interface/Canvas.h"
#include "platform/interface/Graphic.h"
#include "platform/interface/Rectangle.h"
#include "platform/interface/ScrollView.h"
#include "platform/objects/Engine.h"

#include <algorithm>

namespace platform {
namespace {

// Between two pictures. What disappears for less time counts as still visible.
constexpr double interval = 0.05;
static_assert(interval * 8 >= ScreenMemory::SecondsToSee, "the oldest picture must be old enough");

} // namespace

ScreenMemory& ScreenMemory::Get() { return Engine::State<ScreenMemory>(); }

void ScreenMemory::Record() {
    const double now = Time::Real();
    if (now - m_pictures.front().Time < interval) return;
    std::ranges::rotate(m_pictures, m_pictures.end() - 1);
    Picture& picture = m_pictures.front();
    picture.Time = now;
    picture.Parts.clear();
    Canvas::VisitAll([&](const Graphic& graphic, const InheritedState& inherited) {
        const auto* rectangle = graphic.Get<Rectangle>();
        if (!rectangle || !graphic.takesTouches) return;
        // A page shines through the veil of a dialog and through what fades, so the player sees it before it
        // is uncovered. What is invisible gives taps another meaning, such as to skip an animation.
        const bool isVeil = inherited.Tint.A < 1 || (graphic.color.A > 0 && graphic.color.A < 1);
        picture.Parts.push_back({&graphic.Owner(), inherited.Canvas->ToPixels(graphic.Owner()),
                                 graphic.TouchArea(*rectangle), inherited.Clip, !isVeil});
    });
    // So a page that stays the same allocates only once.
    for (Picture& other : m_pictures) other.Parts.reserve(picture.Parts.capacity());
}

void ScreenMemory::Clear() {
    for (Picture& picture : m_pictures) picture.Parts.clear();
}

void ScreenMemory::ForgetTapped() {
    if (!m_tapped) return;
    for (Picture& picture : m_pictures) {
        std::erase_if(picture.Parts, [&](const Part& part) {
            return part.Element && part.Element->IsInSubtreeOf(*m_tapped);
        });
    }
}

void ScreenMemory::Scroll(const Object& view, const glm::vec2& movement) {
    for (Picture& picture : m_pictures) {
        for (Part& part : picture.Parts) {
            if (part.Element.Get() == &view) part.Scrolled += movement;
        }
    }
}

bool ScreenMemory::HasBeenSeen(const Object& element, const glm::vec2& position) const {
    const double latestStart = Time::Real() - SecondsToSee + interval / 2;
    const auto* view = element.GetInAncestors<ScrollView>();
    for (const Picture& picture : m_pictures) {
        const glm::vec2 scrolled = view ? picture.ScrolledSince(view->Owner()) : glm::vec2(0);
        if (!picture.Shows(element, position - scrolled)) return false;
        if (picture.Time <= latestStart) return true;
    }
    return false;
}

bool ScreenMemory::Picture::Shows(const Object& element, const glm::vec2& position) const {
    bool isVisible = false;
    for (const Part& part : Parts) {
        if (!part.Contains(position)) continue;
        if (part.Element && part.Element->IsInSubtreeOf(element))
            isVisible = true;
        else if (part.HidesOthers)
            isVisible = false;
    }
    return isVisible;
}

glm::vec2 ScreenMemory::Picture::ScrolledSince(const Object& view) const {
    const auto part = std::ranges::find(Parts, &view, [](const Part& one) { return one.Element.Get(); });
    return part == Parts.end() ? glm::vec2(0) : part->Scrolled;
}

bool ScreenMemory::Part::Contains(const glm::vec2& position) const {
    const glm::mat2 axes(ToPixels);
    return Clip.Contains(position) && glm::determinant(axes) != 0 &&
           Bounds.Contains(glm::inverse(axes) * (position - ToPixels[2]));
}

} // namespace platform
