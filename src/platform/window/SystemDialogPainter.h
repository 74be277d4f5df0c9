#pragma once

#include "platform/drawing/fonts/TextLayout.h"
#include "platform/drawing/pictures/Picture.h"

namespace platform {

struct Area;
class SystemDialogs;
class Renderer;

// Draws the current system dialog over the whole screen, in the plain style of a phone's own dialogs.
class SystemDialogPainter {
public:
    void Draw(const SystemDialogs& dialogs, Renderer& renderer);

private:
    void AddBox(Picture& picture, const Area& area, Color color);
    void AddText(TextLayout& layout, std::string_view text, const TextStyle& style, const Area& area);

    glm::vec2 m_cardSize{0}; // the pictures were created for this size
    std::shared_ptr<Picture> m_card;
    std::shared_ptr<Picture> m_button;
    std::shared_ptr<Picture> m_clock; // behind the seconds that are left
    TextLayout m_title;
    TextLayout m_text;
    TextLayout m_seconds;
    std::array<TextLayout, 2> m_labels; // no, yes
    InterfaceQuads m_box;
    InterfaceList m_list;
};

} // namespace platform
