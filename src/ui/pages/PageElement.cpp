#include "platform/Errors.h"
#include "platform/data/SceneReader.h"
#include "platform/data/TreeReader.h"
#include "platform/interface/Canvas.h"
#include "platform/interface/CanvasGroup.h"
#include "platform/interface/Rectangle.h"
#include "platform/objects/Scene.h"
#include "ui/loading/GuiList.h"
#include "ui/loading/GuiPageLoader.h"
#include "ui/pages/DialogPage.h"
#include "ui/pages/MenuPage.h"
#include "ui/pages/OverlayPage.h"

// Registers the <page> element of layout files. An example, data/scenes/pages/s_dialog_age_gate.xml:
//
//     <page kind="Dialog" id="age_gate" class="AgeGateDialog">
//       <use template="menu/panel" ...> ... </use>
//     </page>
//
// The kind is Menu, Dialog or Overlay, and the class is optional: it selects a page subclass. Components on
// the page's root receive OnShow and also run while the page is hidden. The root's children are activated
// when the page is shown and deactivated when it is hidden, so an object that code activates must be nested
// one level deeper.
//
// Code finds an object by its name with GetNamedReference() if the page lists it: <ref name="FriendBanner"/>.

namespace Zephrun {
namespace {

void FinishPage(Object& root) {
    auto& page = *root.Get<GuiPage>();
    if (!root.IsActive()) throw DataError("a page's root must be active");
    const std::string scene = GuiList::IdentifierToSceneName(page.Identifier(), GuiList::GetPageType(page));
    if (GuiPageLoader::GetSceneFromID(page.Id()) != scene)
        throw DataError("PageIdentifiers.cpp lists no page \"" + page.Identifier() + "\" of this kind");
    if (root.InScene()->Name() != scene) throw DataError("this page's file must be named " + scene + ".xml");
    page.FinishLayout();
}

void ReadNamedReference(TreeReader& reader, pugi::xml_node node, Object& on) {
    auto* page = on.Get<GuiPage>();
    if (!page) reader.Fail(node, "only a page can contain <ref>");
    page->AddNamedReference(reader.FindObject(node, on, node.attribute("name").value()));
}
[[maybe_unused]] const bool isReferenceElement = TreeReader::AddElement("ref", &ReadNamedReference);

bool AddPageKind(std::string_view kind, const ClassInfo& page) {
    return SceneReader::AddKind(
        {.Element = "page",
         .Components = {&Rectangle::s_class, &page, &Canvas::s_class, &CanvasGroup::s_class},
         .Variant = kind,
         .Finish = FinishPage});
}

[[maybe_unused]] const bool areKindsRegistered = AddPageKind("Menu", MenuPage::s_class) &&
                                                 AddPageKind("Dialog", DialogPage::s_class) &&
                                                 AddPageKind("Overlay", OverlayPage::s_class);

} // namespace
} // namespace Zephrun
