/*
 * Draws the current question of Panels over the whole screen: background, card, title, text and
 * two buttons. Draw renews the box pictures when the screen size changes, fills m_list afresh and
 * passes it to the renderer. AddBox and AddText work in interface units, and the transform from
 * Into takes the result back to pixels.
 */
#include "platform/window/PanelPainter.h"

#include "platform/drawing/Renderer.h"
#include "platform/interface/Canvas.h"
#include "platform/interface/Rectangle.h"
#include "platform/text/Format.h"
#include "platform/window/Panels.h"
#include "platform/window/Screen.h"

#include <glm/gtc/matrix_transform.hpp>

namespace platform {
namespace {

constexpr Colour night = Colour::Rgb(0x14213D);
constexpr Colour white{1, 1, 1};
constexpr Colour pressed{0.8f, 0.8f, 0.8f};

// Takes units of the interface to the pixels of this area.
glm::mat3x2 Into(const Area& area) {
    // The columns are the x scale, the y scale and the offset. At 2 pixels per unit, the point
    // (10, 0) lands 20 pixels to the right of the area's low corner.
    return {glm::vec2(Canvas::PixelsPerUnit(), 0), glm::vec2(0, Canvas::PixelsPerUnit()), area.Low};
}

// The part of an area between two heights, 0 being its lower edge and 1 its upper one, with a margin.
Area Band(const Area& area, float low, float high) {
    // Each side margin is 8% of the width: an area 500 pixels wide gives a band from 40 to 460.
    return {area.Low + area.Size() * glm::vec2(0.08f, low), area.Low + area.Size() * glm::vec2(0.92f, high)};
}

// White with round corners. Drawn at once: no frame comes that would wait for a worker.
std::shared_ptr<Picture> MakeBox(const Area& area) {
    // A side that rounds to 0 becomes 1, so the picture has at least one pixel.
    const glm::ivec2 size = glm::max(glm::ivec2(glm::round(area.Size())), 1);
    // The drawing is measured in pixels, so the corner radius of 28 units is scaled to match.
    const std::string drawing =
        Format("<svg width='{0}' height='{1}'><rect width='{0}' height='{1}' rx='{2}' fill='#FFFFFF'/></svg>",
               size.x, size.y, 28 * Canvas::PixelsPerUnit());
    const std::optional<Pixels> pixels = Pixels::Draw(drawing, size);
    return pixels ? Picture::FromPixels(*pixels) : Picture::Plain();
}

} // namespace

void PanelPainter::Draw(const Panels& panels, Renderer& renderer) {
    // Call Draw only while a question is waiting, because the pointer is dereferenced at once.
    const Panels::Question& question = *panels.Current();
    const glm::vec2 screen = Screen::Size();
    const Area card = Panels::Card();
    // The exchange stores the new size and returns the old one, so the boxes are rasterised again
    // only after a change.
    if (std::exchange(m_screen, screen) != screen) {
        m_card = MakeBox(card);
        m_button = MakeBox(Panels::Button(true));
    }

    m_list.Clear();
    AddBox(*Picture::Plain(), {{0, 0}, screen}, night);
    AddBox(*m_card, card, white);
    AddText(m_title, question.Title, {.Size = 42, .IsBold = true, .Tint = night}, Band(card, 0.76f, 0.94f));
    AddText(m_text, question.Text, {.Size = 32, .Tint = Colour::Rgb(0x4F5A78)}, Band(card, 0.36f, 0.76f));
    // The flag also serves as the index into m_labels: 0 is no, 1 is yes.
    for (const bool yes : {false, true}) {
        const Colour colour = Colour::Rgb(yes ? 0x2F6FD6 : 0xE3E8F1);
        AddBox(*m_button, Panels::Button(yes), panels.IsPressed(yes) ? colour * pressed : colour);
        AddText(m_labels[yes], yes ? question.Yes : question.No,
                {.Size = 36, .IsBold = true, .Tint = yes ? white : night}, Panels::Button(yes));
    }
    // The origin is at the bottom left and y grows upwards, which fits Band, where 0 is the lower
    // edge.
    renderer.DrawInterface(m_list, glm::ortho(0.0f, screen.x, 0.0f, screen.y));
}

void PanelPainter::AddBox(Picture& picture, const Area& area, Colour colour) {
    // The size is divided here because Into multiplies it again: at 2 pixels per unit, 200 pixels
    // become 100 units and then 200 pixels.
    picture.Cover({0, 0}, area.Size() / Canvas::PixelsPerUnit(), Canvas::PixelsPerUnit(), m_box);
    m_list.Add(m_box, Into(area), colour);
}

void PanelPainter::AddText(TextLayout& layout, std::string_view text, const TextStyle& style,
                           const Area& area) {
    layout.Set(text, style, area.Size() / Canvas::PixelsPerUnit());
    m_list.Add(layout.Pieces(Canvas::PixelsPerUnit()), Into(area));
}

} // namespace platform
