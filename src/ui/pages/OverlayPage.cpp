/*
 * Draws an overlay page for its target: the same enum value picks the layer of the page's objects
 * and the tag of the camera for its canvas. Closing goes through OverlaySystem, and the page
 * either fades or has no transition.
 */
#include "ui/pages/OverlayPage.h"

#include "core/objects/Utilities.h"
#include "platform/interface/CanvasGroup.h"
#include "shell/LayerNames.h"
#include "shell/TagNames.h"
#include "ui/stacks/OverlaySystem.h"
#include "ui/transitions/FadeTransition.h"

DESCRIBE_ENUM(Zephrun::OverlayPage::OverlayTarget, Background, Menu, Dialog)

namespace Zephrun {

DESCRIBE(OverlayPage, GuiPage, Target, SetTarget, m_overlayTarget, m_useFadeTransition)

namespace {

// Both arrays are indexed by the value of OverlayTarget, so they must keep the order of its
// enumerators.
constexpr std::array LayersForTargets{LayerNames::BackgroundUI, LayerNames::MenuUI, LayerNames::DialogUI};
constexpr std::array CamerasForTargets{TagNames::BackgroundCamera, TagNames::MenuCamera,
                                       TagNames::DialogCamera};

} // namespace

void OverlayPage::FinishLayout() {
    GuiPage::FinishLayout();
    // Without the fade there is no transition object, so the page is made opaque here.
    if (!m_useFadeTransition) Get<CanvasGroup>()->alpha = 1;
}

void OverlayPage::Close() { OverlaySystem::Instance()->HidePage(*this); }

void OverlayPage::SetTarget(OverlayTarget target) {
    if (target == m_overlayTarget) return;
    m_overlayTarget = target;
    Utilities::SetLayerRecursively(Owner(), LayersForTargets[static_cast<std::size_t>(target)]);
    // This comes after the assignment because CameraTagForCanvas reads m_overlayTarget.
    StartCameraSearch();
}

GuiPageTransition* OverlayPage::GetTransition() const {
    return m_useFadeTransition ? FadeTransition::Instance() : nullptr;
}

std::string_view OverlayPage::CameraTagForCanvas() const {
    return CamerasForTargets[static_cast<std::size_t>(m_overlayTarget)];
}

} // namespace Zephrun
