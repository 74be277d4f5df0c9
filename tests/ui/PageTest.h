#pragma once

#include "tests/ui/LayoutTest.h"
#include "ui/loading/GuiPageLoader.h"
#include "ui/loading/GuiPageRegistry.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/stacks/MenuSystem.h"
#include "ui/stacks/OverlaySystem.h"
#include "ui/transitions/FadeTransition.h"

// The page systems over layout files that the test writes itself.
class PageTest : public LayoutTest {
protected:
    using Dialog = Zephrun::DialogPageIdentifier;
    using Menu = Zephrun::MenuPageIdentifier;
    using Overlay = Zephrun::OverlayPageIdentifier;

    PageTest() { platform::Object::Make("fade").Add<Zephrun::FadeTransition>(); }

    // In the file that belongs to it.
    template <class Identifier>
    void WritePage(Identifier page, const std::string& attributes = {}, const std::string& content = {}) {
        const std::string kind = std::is_same_v<Identifier, Menu>     ? "Menu"
                                 : std::is_same_v<Identifier, Dialog> ? "Dialog"
                                                                      : "Overlay";
        WriteScene(std::string(Zephrun::GuiPageLoader::GetSceneFromID(page)),
                   "<page kind='" + kind + "' id='" + std::string(platform::EnumName(page)) + "' " +
                       attributes + ">" + content + "</page>");
    }

    // Long enough for every fade.
    void Settle() { RunFrames(40, 0.05); }

    Zephrun::DialogSystem& m_dialogs = *Zephrun::DialogSystem::Instance();
    Zephrun::MenuSystem& m_menus = *Zephrun::MenuSystem::Instance();
    Zephrun::OverlaySystem& m_overlays = *Zephrun::OverlaySystem::Instance();
    Zephrun::GuiPageRegistry& m_registry = *Zephrun::GuiPageRegistry::Instance();
};
