/*
 * Searches the visible interface for texts that a player cannot read well. Each search walks the
 * graphics with Canvas::VisitAll() and relies on its order from back to front: whatever has been
 * collected so far lies behind the graphic being visited. FindPaleTexts() measures contrast
 * against a photograph without texts, FindTextsBehind() finds letters under a named object, and
 * FindTextFaults() looks for raw identifiers, lack of room and overlaps. Graphics have their own
 * coordinates, so places are compared in pixels.
 */
#include "tests/TextFaults.h"

#include "platform/drawing/pictures/Pixels.h"
#include "platform/interface/Canvas.h"
#include "platform/interface/Image.h"
#include "platform/interface/Text.h"
#include "platform/objects/Object.h"
#include "platform/text/Format.h"
#include "ui/effects/Gradient.h"
#include "ui/pages/GuiPage.h"

#include <ranges>
#include <regex>
#include <set>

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
    // The corners are sorted again, so the area stays valid even if the conversion flips an axis.
    const glm::mat3x2 toPixels = inherited.Canvas->ToPixels(graphic.Owner());
    const glm::vec2 a = toPixels * glm::vec3(area.Min, 1), b = toPixels * glm::vec3(area.Max, 1);
    return {glm::min(a, b), glm::max(a, b)};
}

// The lines of a text are higher than its letters, so neighbours may overlap a little.
bool Covers(const Area& front, const Area& back) {
    // Measured against the smaller area, so that a small label inside a large text counts. Areas
    // of 100 x 20 and 50 x 20 that share 50 x 10 do overlap: 500 is more than 0.4 * 1000.
    const Area shared = front.Intersect(back);
    const auto surface = [](const Area& area) { return area.Size().x * area.Size().y; };
    return !shared.IsEmpty() && surface(shared) > 0.4f * std::min(surface(front), surface(back));
}

// Where a letter of the text is on the screen. `first` is the first of its four vertices.
Area PlaceOfLetter(const InterfaceQuads& quads, std::size_t first, const Text& text,
                   const InheritedState& inherited) {
    // The vertices are relative to the minimum corner of the rectangle, and the first and third
    // are opposite corners of the letter. The result is empty if the letter is clipped away.
    const glm::vec2 corner = text.Get<Rectangle>()->LocalArea().Min;
    const Area letter{corner + quads.Vertices[first].Position, corner + quads.Vertices[first + 2].Position};
    return ToPixels(letter, text, inherited).Intersect(inherited.Clip);
}

bool IsPartOf(const Object& object, std::string_view name) {
    return object.Name() == name || (object.Parent() && IsPartOf(*object.Parent(), name));
}

// How bright a colour looks, from 0 to 1.
float LuminanceOf(const Color& color) {
    // Undoes the sRGB curve, because the weights below hold for linear light. A channel of 0.5
    // becomes about 0.21.
    const auto linear = [](float channel) {
        return channel <= 0.04045f ? channel / 12.92f : std::pow((channel + 0.055f) / 1.055f, 2.4f);
    };
    return 0.2126f * linear(color.R) + 0.7152f * linear(color.G) + 0.0722f * linear(color.B);
}

// From 1 for equal colours to 21 for black on white.
float Contrast(const Color& a, const Color& b) {
    // Sorting makes the order of the arguments irrelevant.
    const auto [dark, light] = std::minmax({LuminanceOf(a), LuminanceOf(b)});
    return (light + 0.05f) / (dark + 0.05f);
}

Color MeanColor(const Pixels& picture, const Area& area) {
    // Takes in each pixel that the area touches: from 2.3 to 5.1, these are columns 2 to 5. The
    // area must not be empty and must begin inside the picture, or the division below fails;
    // ContrastOf() sees to both.
    const glm::ivec2 min(area.Min), max = glm::min(glm::ivec2(area.Max) + 1, picture.Size);
    glm::vec4 sum(0);
    for (int y = min.y; y < max.y; ++y) {
        for (int x = min.x; x < max.x; ++x) sum += picture.ColorAt(x, y).ToVector();
    }
    sum /= (max.x - min.x) * (max.y - min.y);
    return {sum.r, sum.g, sum.b};
}

// The contrast of the weakest letter with what lies behind it or, if that is better, with its outline.
float ContrastOf(Text& text, const InheritedState& inherited, const Pixels& behind) {
    const Rectangle& rectangle = *text.Get<Rectangle>();
    bool hasChanged = false;
    const InterfaceQuads& quads = text.Quads(rectangle.Size(), Canvas::PixelsPerUnit(), hasChanged);
    const auto* gradient = text.Get<Zephrun::Gradient>();
    // The highest possible contrast, so a text without visible letters passes.
    float weakest = 21;
    // The vertices of the outline come first and are skipped here. Each letter has four.
    for (std::size_t letter = quads.OutlineVertices; letter < quads.Vertices.size(); letter += 4) {
        const InterfaceVertex& first = quads.Vertices[letter];
        const Area place = PlaceOfLetter(quads, letter, text, inherited)
                               .Intersect({glm::vec2(0), glm::vec2(behind.Size - 1)});
        if (place.IsEmpty()) continue;
        const Color background = MeanColor(behind, place);
        // Blends the tinted colour with the background by its opacity, since a faint letter has
        // less contrast than its plain colour suggests.
        const auto shown = [&](Color color) {
            color = color * text.Tint() * inherited.Tint;
            return Lerp(background, color, color.A);
        };
        // A gradient is judged by the colour halfway between its ends.
        const Color color =
            shown(gradient ? Lerp(gradient->StartColour(), gradient->EndColour(), 0.5f) : first.Tint);
        float contrast = Contrast(color, background);
        if (quads.OutlineVertices)
            contrast = std::max(contrast, Contrast(color, shown(quads.Vertices[0].Tint)));
        weakest = std::min(weakest, contrast);
    }
    return weakest;
}

} // namespace

std::vector<std::string> FindPaleTexts(std::string_view page,
                                       const std::function<platform::Pixels()>& photograph) {
    // Used twice with the same condition, first to collect the texts of the page and then to judge
    // them.
    const auto visitPage = [page](const auto& visit) {
        Canvas::VisitAll([&](Graphic& graphic, const InheritedState& inherited) {
            const auto* owner = inherited.Canvas->Get<Zephrun::GuiPage>();
            if (owner && owner->Identifier() == page) visit(graphic, inherited);
        });
    };
    std::vector<Text*> texts;
    visitPage([&](Graphic& graphic, const InheritedState&) {
        if (auto* text = dynamic_cast<Text*>(&graphic)) texts.push_back(text);
    });
    // The photograph must be taken while the texts are off, or the letters would count as their
    // own background. They are on again before the second visit, which judges them.
    for (Text* text : texts) text->SetEnabled(false);
    const Pixels behind = photograph();
    for (Text* text : texts) text->SetEnabled(true);

    std::vector<std::pair<glm::vec2, std::string>> faults; // with their places
    visitPage([&](Graphic& graphic, const InheritedState& inherited) {
        const float opacity = (graphic.Tint() * inherited.Tint).A;
        const Area area = ToPixels(graphic.Get<Rectangle>()->LocalArea(), graphic, inherited);
        auto* const text = dynamic_cast<Text*>(&graphic);
        // A text whose centre lies under a later, nearly opaque graphic is not seen there, so its
        // fault is withdrawn.
        if (!text && opacity > 0.9f) // covers what lies behind it
            std::erase_if(faults, [&](const auto& fault) { return area.Contains(fault.first); });
        if (!text || opacity < 0.5f) return;
        // Large letters stay legible with less contrast, so they need only 3 instead of 4.5.
        const bool isLarge = text->size >= (text->bold ? 37 : 48); // 14 or 18 points on a phone
        const float contrast = ContrastOf(*text, inherited, behind);
        if (contrast < (isLarge ? 3 : 4.5f))
            faults.push_back({area.Center(), Format("{0} has a contrast of {1:F1} : 1: {2}",
                                                    PathOf(text->Owner()), contrast, text->text)});
    });
    const auto lines = faults | std::views::values;
    return {lines.begin(), lines.end()};
}

std::vector<std::string> FindTextsBehind(std::string_view name) {
    struct Letter {
        Area Place;
        const Text* Source;
        const platform::Canvas* Page;
    };
    std::vector<Letter> letters;
    // A set, so a text with several covered letters is reported once.
    std::set<std::string> hidden;
    Canvas::VisitAll([&](Graphic& graphic, const InheritedState& inherited) {
        // What is this faint neither hides a letter nor counts as a readable one.
        if ((graphic.Tint() * inherited.Tint).A < 0.3f) return;
        const Rectangle& rectangle = *graphic.Get<Rectangle>();
        if (auto* const text = dynamic_cast<Text*>(&graphic)) {
            bool hasChanged = false;
            const InterfaceQuads& quads = text->Quads(rectangle.Size(), Canvas::PixelsPerUnit(), hasChanged);
            for (std::size_t first = quads.OutlineVertices; first < quads.Vertices.size(); first += 4) {
                const Area place = PlaceOfLetter(quads, first, *text, inherited);
                if (!place.IsEmpty()) letters.push_back({place, text, inherited.Canvas});
            }
        } else if (IsPartOf(graphic.Owner(), name)) {
            if (ToPixels(rectangle.LocalArea(), graphic, inherited).IsEmpty()) return; // has not grown yet
            // Tests in the graphic's own space, so a rotated shape is judged by its real outline
            // and not by the box around it in pixels.
            const auto covers = [&](const glm::vec2& pixel) {
                return rectangle.LocalArea().Contains(inherited.Canvas->FromPixels(pixel, graphic.Owner()));
            };
            for (const Letter& letter : letters) {
                const auto& [min, max] = letter.Place;
                // One covered corner is enough, but only on the same canvas.
                if (letter.Page == inherited.Canvas &&
                    (covers(min) || covers(max) || covers({min.x, max.y}) || covers({max.x, min.y})))
                    hidden.insert(letter.Source->text);
            }
        }
    });
    return {hidden.begin(), hidden.end()};
}

std::vector<std::string> FindTextFaults() {
    // Matches names in capitals with an underscore such as MENU_TITLE, unfilled placeholders such
    // as {0}, and the lone words nan and inf from failed arithmetic.
    static const std::regex identifier(R"([A-Z][A-Z0-9]*_[A-Z0-9_]+|\{\w*\}|\b(nan|inf)\b)");
    std::vector<std::string> faults;
    std::vector<VisibleText> texts;
    Canvas::VisitAll([&](Graphic& graphic, const InheritedState& inherited) {
        const float opacity = (graphic.Tint() * inherited.Tint).A;
        const Area rectangle = graphic.Get<Rectangle>()->LocalArea();
        auto* const text = dynamic_cast<Text*>(&graphic);
        // Texts under a nearly opaque image are forgotten, so a later text in the same place is
        // not reported as covering them.
        if (!text && opacity > 0.9f && dynamic_cast<Image*>(&graphic)) {
            const Area front = ToPixels(rectangle, graphic, inherited).Intersect(inherited.Clip);
            std::erase_if(texts, [&](const VisibleText& back) { return Covers(front, back.Pixels); });
        }
        if (!text || text->text.empty() || opacity < 0.1f) return;

        const glm::vec2 size{text->Width(), text->Height()}, room = rectangle.Size();
        // Shares out the spare room by the alignment: a width of 100 in a room of 200 with 0.5
        // starts at 50. A text that is too large gets a negative offset and sticks out.
        const glm::vec2 corner = rectangle.Min + (room - size) * text->align.Point;
        const Area area = ToPixels({corner, corner + size}, graphic, inherited);
        const Area clipped = area.Intersect(inherited.Clip);
        if (clipped.IsEmpty()) return;
        const std::string path = PathOf(text->Owner());
        if (std::regex_search(text->text, identifier))
            faults.push_back(Format("{0} shows an identifier: {1}", path, text->text));
        // Allows a little excess, more in height than in width: a room 40 high admits a text of up
        // to 54.
        if (size.x > room.x + 2 || size.y > room.y * 1.3f + 2)
            faults.push_back(Format("{0} needs {1} x {2} but has {3} x {4}: {5}", path, size.x, size.y,
                                    room.x, room.y, text->text));
        // The visible parts must meet, but the extent of the overlap is judged by the unclipped
        // areas.
        for (const VisibleText& back : texts) {
            // Another page in front, such as a veil, may show the page behind it.
            if (back.Canvas == inherited.Canvas && !clipped.Intersect(back.Clipped).IsEmpty() &&
                Covers(area, back.Pixels))
                faults.push_back(
                    Format("{0} covers {1}: {2} | {3}", path, back.Path, text->text, back.Words));
        }
        // Added only after the comparison, so that a text is not compared with itself.
        texts.push_back({path, text->text, area, clipped, inherited.Canvas});
    });
    return faults;
}
