#include "ui/store/UIPurchasePopupHelper.h"

#include "shell/flow/GameFlow.h"
#include "shell/flow/PauseSystem.h"

namespace Zephrun {

DESCRIBE(UIPurchasePopupHelper, Component, (OnShow), (OnShow, bool), m_purchaseText, m_restoreText)

void UIPurchasePopupHelper::OnShow(bool isRestored) {
    const GameFlow* flow = GameFlow::Instance();
    PauseSystem* pause = PauseSystem::Instance();
    if (flow && flow->RunInProgress() && pause) pause->RequestPause(true);
    for (const Ref<Object>& text : m_purchaseText) {
        if (text) text->SetActive(!isRestored);
    }
    for (const Ref<Object>& text : m_restoreText) {
        if (text) text->SetActive(isRestored);
    }
}

} // namespace Zephrun
