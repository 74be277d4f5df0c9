/*
 * Records what is visible on a page during its opening and compares it with what is there shortly
 * after. Watch() starts an Opening for a page in transition, adds a graphic to it when it is first
 * seen, and passes it to Compare() once the page has been showing for two frames. Faults from both
 * gather in one set, so a fault found again in later frames is listed once until TakeFaults()
 * empties it.
 */
#include "tests/PageOpenings.h"

#include "platform/interface/Canvas.h"
#include "platform/interface/Image.h"
#include "platform/interface/ScrollView.h"
#include "platform/interface/Text.h"
#include "platform/interface/effects/MeshEffect.h"
#include "platform/objects/Object.h"
#include "platform/text/Format.h"
#include "ui/loading/GuiPageRegistry.h"

using namespace Zephrun;

namespace {

// What a page does when it has opened may show in the frame after that. A touch takes longer.
constexpr int framesAfterOpening = 2;

std::string NamesDownTo(const Object& object) {
    return object.Parent() ? NamesDownTo(*object.Parent()) + "/" + object.Name() : object.Name();
}

// Numbers may count, so texts are compared without their digits.
std::string ContentOf(const Graphic& graphic) {
    // "Level 3" and "Level 12" both become "Level ", so a counter is no change, and "42" becomes
    // "a number". Pictures are told apart by the address of their sprite.
    if (const auto* text = dynamic_cast<const platform::Text*>(&graphic)) {
        std::string words = text->text;
        std::erase_if(words, [](char letter) { return letter >= '0' && letter <= '9'; });
        return words.empty() ? "a number" : words;
    }
    const auto* image = dynamic_cast<const Image*>(&graphic);
    return Format("picture {0}", image ? reinterpret_cast<std::uintptr_t>(image->sprite.get()) : 0);
}

glm::vec2 ScrollingOf(const Graphic& graphic) {
    const auto* view = graphic.Owner().GetInAncestors<ScrollView>(Object::Include::Inactive);
    return view ? view->Position() : glm::vec2(0);
}

bool IsWhite(const Graphic& graphic) {
    const auto* image = dynamic_cast<const Image*>(&graphic);
    return image && !image->sprite && image->color == Color() && !graphic.Get<MeshEffect>();
}

bool IsOnScreen(const Graphic& graphic, const InheritedState& inherited) {
    const auto* text = dynamic_cast<const platform::Text*>(&graphic);
    if (text && text->text.empty()) return false;
    const glm::mat3x2 toPixels = inherited.Canvas->ToPixels(graphic.Owner());
    const Area area = graphic.Get<Rectangle>()->LocalArea();
    // A transform may swap the corners, so they are sorted again before clipping. A remainder of
    // one pixel or less in either direction counts as unseen.
    const glm::vec2 a = toPixels * glm::vec3(area.Min, 1), b = toPixels * glm::vec3(area.Max, 1);
    const Area visible = Area{glm::min(a, b), glm::max(a, b)}.Intersect(inherited.Clip);
    return !visible.IsEmpty() && visible.Size().x > 1 && visible.Size().y > 1;
}

} // namespace

PageOpenings::Opening* PageOpenings::Find(const GuiPage* page) {
    // A null page matches nothing; otherwise a canvas without a page would match an opening whose
    // page no longer exists.
    const auto found = std::ranges::find_if(
        m_openings, [page](const Opening& opening) { return page && opening.Page.Get() == page; });
    return found == m_openings.end() ? nullptr : &*found;
}

void PageOpenings::Watch() {
    for (GuiPage* page : GuiPageRegistry::Instance()->GetGuiPages<GuiPage>()) {
        const bool isOpening = page->IsTranstioning() && !page->IsClosing();
        // A transition can span several frames, so Find() keeps the page from being added again.
        if (isOpening && !Find(page)) m_openings.push_back({page, {}, framesAfterOpening});
    }
    if (m_openings.empty()) return;

    Canvas::VisitAll([this](Graphic& graphic, const InheritedState& inherited) {
        Opening* const opening = Find(inherited.Canvas->Get<GuiPage>());
        const float opacity = (graphic.Tint() * inherited.Tint).A;
        if (!opening || opacity < 0.02f || !IsOnScreen(graphic, inherited)) return;
        // The rectangle must be almost opaque, so one that is still fading in isn't reported yet.
        if (opacity > 0.99f && IsWhite(graphic))
            m_faults.insert(NamesDownTo(graphic.Owner()) + " is a white rectangle");
        const bool isKnown = std::ranges::any_of(
            opening->Elements, [&](const Element& element) { return element.Graphic.Get() == &graphic; });
        if (!isKnown)
            opening->Elements.push_back(
                {&graphic, NamesDownTo(graphic.Owner()), ContentOf(graphic), ScrollingOf(graphic)});
    });

    std::erase_if(m_openings, [this](Opening& opening) {
        const GuiPage* const page = opening.Page.Get();
        // A page that closes or hides early is dropped without a comparison.
        if (!page || page->IsClosing() || page->IsHidden()) return true;
        // With two frames, the first call that finds the page showing leaves 1 and waits, and the
        // second reaches 0 and compares.
        if (!page->IsShowing() || --opening.FramesLeft > 0) return false;
        Compare(opening);
        return true;
    });
}

void PageOpenings::Compare(const Opening& opening) {
    for (const auto& [graphic, path, content, scrolling] : opening.Elements) {
        if (path.ends_with("/caret")) continue;                      // blinks
        if (graphic && ScrollingOf(*graphic) != scrolling) continue; // may have left the view
        if (!graphic || !graphic->IsActiveAndEnabled())
            m_faults.insert(Format("{0} vanishes: {1}", path, content));
        else if (ContentOf(*graphic) != content)
            m_faults.insert(Format("{0} changes from {1} to {2}", path, content, ContentOf(*graphic)));
    }
}
