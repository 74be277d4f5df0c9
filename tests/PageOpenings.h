#pragma once

#include "platform/interface/Graphic.h"
#include "platform/objects/Object.h"
#include "ui/pages/GuiPage.h"

#include <set>
#include <string>
#include <vector>

// Watches pages while they open, and finds placeholders: texts and pictures of the layout that a player sees
// until the page's own values replace or hide them, and images without a picture, which are white.
class PageOpenings {
public:
    // Call this after each frame.
    void Watch();
    // Returns one line for each placeholder since the last call.
    std::set<std::string> TakeFaults() { return std::exchange(m_faults, {}); }

private:
    struct Element {
        platform::Ref<platform::Graphic> Graphic;
        std::string Path;
        std::string Content;
        glm::vec2 Scrolling; // of the view around it
    };
    struct Opening {
        platform::Ref<Zephrun::GuiPage> Page;
        std::vector<Element> Elements; // that have been visible
        int FramesLeft;                // after the page has opened
    };

    Opening* Find(const Zephrun::GuiPage* page);
    void Compare(const Opening& opening);

    std::vector<Opening> m_openings;
    std::set<std::string> m_faults;
};
