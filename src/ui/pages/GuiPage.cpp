/*
 * Gives a group what a page with its own scene needs. FinishLayout collects the page's children
 * and leaves them inactive, and GuiGroup activates them when the page is shown. OnStart registers
 * the page, which ends the load that GuiPageRegistry is tracking, and begins the search for a
 * camera. After hiding, a further delay passes before OnPageTransitionDelayElapsed is raised.
 */
#include "ui/pages/GuiPage.h"

#include "core/events/PQEventDispatch.h"
#include "core/objects/Utilities.h"
#include "platform/Errors.h"
#include "platform/interface/Canvas.h"
#include "platform/interface/CanvasGroup.h"
#include "ui/backkey/AndroidBackButtonTrigger.h"
#include "ui/loading/GuiList.h"
#include "ui/loading/GuiPageRegistry.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/scene/GuiPageCamera.h"
#include "ui/stacks/OverlaySystem.h"

namespace Zephrun {

DESCRIBE_RECORD(GuiPage::NamedReference, m_referenceName, m_referenceValue)
DESCRIBE(GuiPage, GuiGroup, Identifier, id, SetId, PageTransitionDelay, m_enableDisableBaseCanvas,
         m_pageTransitionDelay, m_namedReferences)

PageId GuiPage::Id() const { return GuiList::IdentifierToCRC(m_identifier); }

GuiPage::GuiPage() {
    // Negative, so the transition's defaults apply unless a subclass sets its own values, as the
    // MenuPage constructor does.
    m_showDuration = m_hideDuration = -1;
    m_takesInput = false; // until the page is shown
}

void GuiPage::FinishLayout() {
    Object& root = Owner();
    // A root that still has the name "page" takes the identifier as its name, so the id must be
    // set before this runs.
    if (root.Name() == "page") root.SetName(m_identifier);
    for (const auto& child : root.Children()) {
        // Each child is activated when the page is shown, so a child that the layout marks as
        // inactive could not stay that way. Deeper objects are not touched and keep their own
        // setting.
        if (!child->IsActive()) {
            throw DataError("\"" + child->Name() +
                            "\" is activated with its page; nest it one level deeper to start inactive");
        }
        child->SetActive(false);
        m_objectsToActivate.push_back(child.get());
    }
    root.Get<CanvasGroup>()->alpha = 0;
}

void GuiPage::OnCreate() {
    GuiGroup::OnCreate();
    m_canvas = Get<Canvas>();
    // Added only if the layout has not already provided one.
    if (!Get<AndroidBackButtonTrigger>()) Owner().Add<AndroidBackButtonTrigger>();
}

void GuiPage::OnStart() {
    GuiGroup::OnStart();
    // Runs the callbacks that wait for this page, and may unload its scene again if the page is no
    // longer wanted.
    GuiPageRegistry::Instance()->RegisterGuiPage(*this);
    if (m_canvas) StartCameraSearch();
}

void GuiPage::OnDestroy() {
    GuiPageRegistry::Instance()->UnregisterGuiPage(*this);
    // Removes the page's event subscriptions, so that no event is sent to a destroyed page.
    PQEventDispatch::UnregisterAllInterests(this);
    GuiGroup::OnDestroy();
}

void GuiPage::StartCameraSearch() { StartRoutine(FindCamera()); }

Routine GuiPage::FindCamera() {
    // Looks again every frame, because the page may start before a camera with this tag exists.
    const std::string_view tag = CameraTagForCanvas();
    while (!GuiPageCamera::GetCameraFromTag(tag)) co_await NextFrame();
    m_canvas->SetCamera(GuiPageCamera::GetCameraFromTag(tag));
}

void GuiPage::Show(const Value& parameters) {
    GuiGroup::Show(parameters);
    if (m_enableDisableBaseCanvas && m_canvas) m_canvas->SetEnabled(true);
}

void GuiPage::Hide() {
    GuiGroup::Hide();
    if (m_enableDisableBaseCanvas && m_canvas) m_canvas->SetEnabled(false);
}

void GuiPage::HideComplete() {
    GuiGroup::HideComplete();
    // Show stops running routines, so a page that is reopened during the delay does not raise the
    // event for the earlier hide.
    StartRoutine(EndTransitionDelay());
}

Routine GuiPage::EndTransitionDelay() {
    Routine wait = Utilities::WaitForRealSeconds(m_pageTransitionDelay);
    co_await wait;
    OnPageTransitionDelayElapsed.Raise<GuiPage>(*this);
}

bool GuiPage::AllowsInput() const {
    return GuiGroup::AllowsInput() &&
           !OverlaySystem::Instance()->IsOpen(OverlayPageIdentifier::purchase_blocker);
}

Object* GuiPage::GetNamedReference(std::string_view name) const {
    if (name.empty()) return nullptr;
    // If several references share a name, the first one in the list is returned.
    const auto found = std::ranges::find(m_namedReferences, name, &NamedReference::m_referenceName);
    return found == m_namedReferences.end() ? nullptr : found->m_referenceValue.Get();
}

} // namespace Zephrun
