#include "tests/TextFaults.h"

#include "platform/interface/Canvas.h"
#include "platform/interface/Image.h"
#include "platform/interface/Text.h"
#include "platform/objects/Object.h"
#include "platform/text/Format.h"

#include <regex>

using namespace platform;

namespace {

struct VisibleText {
    std::string Path;
    std::string Words;
    Area Pixels;
    Area Clipped; // the part that a clip area leaves
    const platform::Canvas* Canvas;
};

std::string PathOf(const Object& object) {
    return object.Parent() ? PathOf(*object.Parent()) + "/" + object.Name() : object.Name();
}

// Converts an area from the space of the graphic's object.
Area ToPixels(const Area& area, const Graphic& graphic, const InheritedState& inherited) {
    const glm::mat3x2 toPixels = inherited.Canvas->ToPixels(graphic.Owner());
    const glm::vec2 a = toPixels * glm::vec3(area.Min, 1), b = toPixels * glm::vec3(area.Max, 1);
    return {glm::min(a, b), glm::max(a, b)};
}

// The lines of a text are higher than its letters, so neighbours may overlap a little.
bool Covers(const Area& front, const Area& back) {
    const Area shared = front.Intersect(back);
    const auto surface = [](const Area& area) { return area.Size().x * area.Size().y; };
    return !shared.IsEmpty() && surface(shared) > 0.4f * std::min(surface(front), surface(back));
}

} // namespace

std::vector<std::string> FindTextFaults() {
    static const std::regex identifier(R"([A-Z][A-Z0-9]*_[A-Z0-9_]+|\{\w*\}|\b(nan|inf)\b)");
    std::vector<std::string> faults;
    std::vector<VisibleText> texts;
    Canvas::VisitAll([&](Graphic& graphic, const InheritedState& inherited) {
        const float opacity = (graphic.Tint() * inherited.Tint).A;
        const Area rectangle = graphic.Get<Rectangle>()->LocalArea();
        auto* const text = dynamic_cast<Text*>(&graphic);
        if (!text && opacity > 0.9f && dynamic_cast<Image*>(&graphic)) {
            const Area front = ToPixels(rectangle, graphic, inherited).Intersect(inherited.Clip);
            std::erase_if(texts, [&](const VisibleText& back) { return Covers(front, back.Pixels); });
        }
        if (!text || text->text.empty() || opacity < 0.1f) return;

        const glm::vec2 size{text->Width(), text->Height()}, room = rectangle.Size();
        const glm::vec2 corner = rectangle.Min + (room - size) * text->align.Point;
        const Area area = ToPixels({corner, corner + size}, graphic, inherited);
        const Area clipped = area.Intersect(inherited.Clip);
        if (clipped.IsEmpty()) return;
        const std::string path = PathOf(text->Owner());
        if (std::regex_search(text->text, identifier))
            faults.push_back(Format("{0} shows an identifier: {1}", path, text->text));
        if (size.x > room.x + 2 || size.y > room.y * 1.3f + 2)
            faults.push_back(Format("{0} needs {1} x {2} but has {3} x {4}: {5}", path, size.x, size.y,
                                    room.x, room.y, text->text));
        for (const VisibleText& back : texts) {
            // Another page in front, such as a veil, may show the page behind it.
            if (back.Canvas == inherited.Canvas && !clipped.Intersect(back.Clipped).IsEmpty() &&
                Covers(area, back.Pixels))
                faults.push_back(
                    Format("{0} covers {1}: {2} | {3}", path, back.Path, text->text, back.Words));
        }
        texts.push_back({path, text->text, area, clipped, inherited.Canvas});
    });
    return faults;
}
