#pragma once

#include "core/systems/MonoSingleton.h"

namespace Zephrun {

class AndroidBackButtonTrigger;

// Dispatches the device's back key. The publisher's SDK reports each press, and the manager offers it to each
// loaded page until one handles it.
class AndroidBackButtonManager : public MonoSingleton<AndroidBackButtonManager> {
    REFLECTED
public:
    void Register(AndroidBackButtonTrigger& trigger);
    void Unregister(const AndroidBackButtonTrigger& trigger);
    void BackToExit();

protected:
    void OnCreate() override;

private:
    std::vector<Ref<AndroidBackButtonTrigger>> m_triggers; // in order of page creation
};

} // namespace Zephrun
