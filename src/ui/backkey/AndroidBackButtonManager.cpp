#include "ui/backkey/AndroidBackButtonManager.h"

#include "publisher/session/MarovoSDKUtil.h"
#include "ui/backkey/AndroidBackButtonTrigger.h"

namespace Zephrun {

DESCRIBE(AndroidBackButtonManager, MonoSingleton<AndroidBackButtonManager>, BackToExit)

void AndroidBackButtonManager::OnCreate() {
    MonoSingleton::OnCreate();
    MarovoSDKUtil::Instance().OnExitAction({this, &AndroidBackButtonManager::BackToExit});
}

void AndroidBackButtonManager::Register(AndroidBackButtonTrigger& trigger) { m_triggers.push_back(&trigger); }

void AndroidBackButtonManager::Unregister(const AndroidBackButtonTrigger& trigger) {
    std::erase(m_triggers, &trigger);
}

void AndroidBackButtonManager::BackToExit() {
    // Iterate over a copy, because handling the key may destroy or create pages.
    const std::vector<Ref<AndroidBackButtonTrigger>> triggers = m_triggers;
    for (const Ref<AndroidBackButtonTrigger>& trigger : triggers) {
        if (trigger && trigger->IsActiveAndEnabled() && trigger->Process()) return;
    }
}

} // namespace Zephrun
