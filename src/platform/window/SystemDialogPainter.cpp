/*
 * Draws the waiting question of SystemDialogs: background, card, title and text, then the
 * countdown and the buttons if they are due. Draw takes the areas from SystemDialogs, which uses
 * the same button areas to test touches, so the picture and the touch targets agree. The box
 * pictures are kept between calls, while m_list is filled afresh each time. AddBox and AddText
 * measure in interface units and leave the scaling to UnitsToPixels.
 */
#include "platform/window/SystemDialogPainter.h"

#include "platform/drawing/Renderer.h"
#include "platform/interface/Canvas.h"
#include "platform/interface/Rectangle.h"
#include "platform/text/Format.h"
#include "platform/window/Screen.h"
#include "platform/window/SystemDialogs.h"

#include <glm/gtc/matrix_transform.hpp>

namespace platform {
namespace {

constexpr Color night = Color::Rgb(0x14213D);
constexpr Color white{1, 1, 1};
constexpr Color pressed{0.8f, 0.8f, 0.8f};

// Returns the transform from interface units within the area to screen pixels.
glm::mat3x2 UnitsToPixels(const Area& area) {
    // The third column moves the origin to the area's lower left corner, so content laid out from
    // (0, 0) starts there.
    return {glm::vec2(Canvas::PixelsPerUnit(), 0), glm::vec2(0, Canvas::PixelsPerUnit()), area.Min};
}

// Returns a horizontal band of the area, with side margins. 0 is the area's bottom edge and 1 its top edge.
Area Band(const Area& area, float low, float high) {
    return {area.Min + area.Size() * glm::vec2(0.08f, low), area.Min + area.Size() * glm::vec2(0.92f, high)};
}

// Returns a square in the area's top right corner.
Area Corner(const Area& area) {
    const glm::vec2 size = glm::vec2(64, 64) * Canvas::PixelsPerUnit();
    // The gap to the card's edges is 0.4 of the square's side: 64 units leave 25.6 units at the
    // top and at the right.
    const glm::vec2 max = area.Max - size * 0.4f;
    return {max - size, max};
}

// Creates a white box with round corners. It is rasterised synchronously, because the engine is suspended and
// no frame would wait for a worker.
std::shared_ptr<Picture> MakeBox(const Area& area) {
    // The picture needs whole pixels and at least one each way, even for a tiny area.
    const glm::ivec2 size = glm::max(glm::ivec2(glm::round(area.Size())), 1);
    const std::string drawing =
        Format("<svg width='{0}' height='{1}'><rect width='{0}' height='{1}' rx='{2}' fill='#FFFFFF'/></svg>",
               size.x, size.y, 28 * Canvas::PixelsPerUnit());
    const std::optional<Pixels> pixels = Pixels::RasterizeSvg(drawing, size);
    // If rasterising fails, the plain white picture stands in, so the dialog still appears, with
    // square corners.
    return pixels ? Picture::FromPixels(*pixels) : Picture::White();
}

} // namespace

void SystemDialogPainter::Draw(const SystemDialogs& dialogs, Renderer& renderer) {
    // Needs a waiting question: Current returns null when the queue is empty.
    const SystemDialogs::Question& question = *dialogs.Current();
    const glm::vec2 screen = Screen::Size();
    const Area card = SystemDialogs::Card();
    // The card's size is enough to notice each change that matters. It differs between a page and
    // an ordinary dialog, and it grows with the scale, on which the button and the clock depend.
    // It starts at 0, so the first call creates the pictures.
    if (std::exchange(m_cardSize, card.Size()) != card.Size()) {
        m_card = MakeBox(card);
        // One picture serves both buttons, as they have the same size and differ only in tint.
        m_button = MakeBox(SystemDialogs::Button(true));
        m_clock = MakeBox(Corner(card));
    }

    m_list.Clear();
    AddBox(*Picture::White(), {{0, 0}, screen}, night);
    AddBox(*m_card, card, white);
    const TextStyle titleStyle{.Size = 42, .IsBold = true, .Tint = night};
    TextStyle textStyle{.Size = 32, .Tint = Color::Rgb(0x4F5A78)};
    if (question.IsPage) {
        textStyle.Size = 28;
        textStyle.MinSize = 14;
        textStyle.Alignment = {0, 1};
    }
    AddText(m_title, question.Title, titleStyle,
            question.IsPage ? Band(card, 0.91f, 0.98f) : Band(card, 0.76f, 0.94f));
    // A page's text gets 0.75 of 1160 units, or 870, while an ordinary dialog's gets 0.4 of 440,
    // or 176.
    AddText(m_text, question.Text, textStyle,
            question.IsPage ? Band(card, 0.15f, 0.9f) : Band(card, 0.36f, 0.76f));
    // Empty for a dialog without a time limit, and also before the first update has set the time
    // of appearance.
    if (const std::optional<int> seconds = dialogs.SecondsLeft()) {
        AddBox(*m_clock, Corner(card), Color::Rgb(0xE3E8F1));
        AddText(m_seconds, ToText(*seconds), {.Size = 34, .IsBold = true, .Tint = Color::Rgb(0x2F6FD6)},
                Corner(card));
    }
    for (const bool yes : {false, true}) {
        // A button without a label does not exist, and ButtonAt skips it by the same test. A timed
        // dialog also holds its buttons back at first.
        if ((yes ? question.Yes : question.No).empty() || !dialogs.ShowsButtons()) continue;
        const Color color = Color::Rgb(yes ? 0x2F6FD6 : 0xE3E8F1);
        AddBox(*m_button, SystemDialogs::Button(yes), dialogs.IsPressed(yes) ? color * pressed : color);
        AddText(m_labels[yes], yes ? question.Yes : question.No,
                {.Size = 36, .IsBold = true, .Tint = yes ? white : night}, SystemDialogs::Button(yes));
    }
    // Maps pixels with y upwards, so that an area's Min is its lower left corner.
    renderer.DrawInterface(m_list, glm::ortho(0.0f, screen.x, 0.0f, screen.y));
}

void SystemDialogPainter::AddBox(Picture& picture, const Area& area, Color color) {
    // The quads are built in units, and the transform scales them back to the area's pixels.
    picture.BuildQuads({0, 0}, area.Size() / Canvas::PixelsPerUnit(), Canvas::PixelsPerUnit(), m_box);
    m_list.Add(m_box, UnitsToPixels(area), color);
}

void SystemDialogPainter::AddText(TextLayout& layout, std::string_view text, const TextStyle& style,
                                  const Area& area) {
    layout.Set(text, style, area.Size() / Canvas::PixelsPerUnit());
    m_list.Add(layout.Quads(Canvas::PixelsPerUnit()), UnitsToPixels(area));
}

} // namespace platform
