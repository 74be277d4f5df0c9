#include "ui/transitions/FadeTransition.h"

#include "platform/interface/CanvasGroup.h"
#include "platform/world/KeptPicture.h"
#include "shell/time/TimeDelta.h"
#include "ui/pages/DialogPage.h"
#include "ui/pages/MenuPage.h"
#include "ui/pages/OverlayPage.h"

namespace Zephrun {

DESCRIBE(FadeTransition, GuiPageTransition)

namespace {

constexpr float TransitionTime = 0.3333f;
constexpr float TransitionTimeDialog = 0.2f;
constexpr float TransitionTimeOverlay = 0.1f;

float TimeOf(const GuiGroup& page, float ownTime) {
    if (ownTime >= 0) return ownTime;
    if (page.Class().IsA(DialogPage::s_class)) return TransitionTimeDialog;
    return page.Class().IsA(OverlayPage::s_class) ? TransitionTimeOverlay : TransitionTime;
}

// Returns the fade's progress after one more frame. A fade with zero duration finishes in one frame.
float Advance(float share, float duration) {
    return duration > 0 ? std::min(share + TimeDelta::Independent() / duration, 1.0f) : 1;
}

} // namespace

float FadeTransition::GetTransitionInTime(const GuiGroup& page) { return TimeOf(page, page.ShowDuration()); }
float FadeTransition::GetTransitionOutTime(const GuiGroup& page) { return TimeOf(page, page.HideDuration()); }

void FadeTransition::OnCreate() {
    GuiPageTransition::OnCreate();
    s_instance = this;
}

Routine FadeTransition::ProcessTransitionIn(Ref<GuiGroup> page) {
    const Ref<CanvasGroup> group = page->PageCanvasGroup();
    if (!group) co_return;
    const float duration = GetTransitionInTime(*page);
    // The last picture lies over the new menu page, and fades out instead.
    const bool isCovered = page->Class().IsA(MenuPage::s_class) && KeptPicture::Opacity() > 0;
    group->alpha = 0;
    co_await NextFrame();
    // Like the fade-out, it ends in the frame after its last change of alpha.
    for (float share = 0; group && share < 1;) {
        share = Advance(share, duration);
        group->alpha = isCovered ? 1 : share;
        if (isCovered) KeptPicture::SetOpacity(1 - share);
        co_await NextFrame();
    }
    if (isCovered) KeptPicture::SetOpacity(0);
}

Routine FadeTransition::ProcessTransitionOut(Ref<GuiGroup> page) {
    const Ref<CanvasGroup> group = page->PageCanvasGroup();
    if (!group) co_return;
    const float duration = GetTransitionOutTime(*page);
    for (float share = 0; share < 1;) {
        share = Advance(share, duration);
        group->alpha = 1 - share;
        co_await NextFrame();
        if (!group) co_return;
    }
}

} // namespace Zephrun
