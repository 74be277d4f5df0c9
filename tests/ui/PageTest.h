#pragma once

#include "tests/ui/LayoutTest.h"
#include "ui/loading/GuiPageLoader.h"
#include "ui/loading/GuiPageRegistry.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/stacks/MenuSystem.h"
#include "ui/stacks/OverlaySystem.h"
#include "ui/transitions/FadeTransition.h"

// A fixture with the page systems, for tests that write their own page layouts.
class PageTest : public LayoutTest {
protected:
    using Dialog = Zephrun::DialogPageIdentifier;
    using Menu = Zephrun::MenuPageIdentifier;
    using Overlay = Zephrun::OverlayPageIdentifier;

    PageTest() { platform::Object::Make("fade").Add<Zephrun::FadeTransition>(); }

    // Writes a page's layout under the file name that the loader expects.
    template <class Identifier>
    void WritePage(Identifier page, const std::string& attributes = {}, const std::string& content = {}) {
        const std::string kind = std::is_same_v<Identifier, Menu>     ? "Menu"
                                 : std::is_same_v<Identifier, Dialog> ? "Dialog"
                                                                      : "Overlay";
        WriteScene(std::string(Zephrun::GuiPageLoader::GetSceneFromID(page)),
                   "<page kind='" + kind + "' id='" + std::string(platform::EnumName(page)) + "' " +
                       attributes + ">" + content + "</page>");
    }

    // Runs long enough for every fade to finish.
    void Settle() { RunFrames(40, 0.05); }

    Zephrun::DialogSystem& m_dialogs = *Zephrun::DialogSystem::Instance();
    Zephrun::MenuSystem& m_menus = *Zephrun::MenuSystem::Instance();
    Zephrun::OverlaySystem& m_overlays = *Zephrun::OverlaySystem::Instance();
    Zephrun::GuiPageRegistry& m_registry = *Zephrun::GuiPageRegistry::Instance();
};
