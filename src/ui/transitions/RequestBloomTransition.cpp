/*
 * Passes a page's events on to the shared bloom, and does nothing while there is no bloom.
 */
#include "ui/transitions/RequestBloomTransition.h"

#include "ui/pages/GuiPage.h"
#include "ui/transitions/MenuBloomTransition.h"

namespace Zephrun {

DESCRIBE(RequestBloomTransition, Component, RequestTransition, FinishTransition, m_transitionTime,
         m_stopAtWhite)

void RequestBloomTransition::RequestTransition() {
    MenuBloomTransition* bloom = MenuBloomTransition::Instance();
    const auto* page = Get<GuiPage>();
    if (!bloom) return;
    const float pageDelay = page ? page->PageTransitionDelay() : 0;
    // A positive time of its own wins: 0.25 means 0.25 seconds each way. With 0, the page's delay
    // is used, or 0 if this object has no page.
    bloom->StartTransition(m_transitionTime > 0 ? m_transitionTime : pageDelay, m_stopAtWhite);
}

void RequestBloomTransition::FinishTransition() {
    if (MenuBloomTransition* bloom = MenuBloomTransition::Instance()) bloom->FinishTransition();
}

} // namespace Zephrun
