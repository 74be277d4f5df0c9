#pragma once

#include "core/systems/MonoSingleton.h"

namespace Zephrun {

class AndroidBackButtonTrigger;

// The device's back key. The publisher's SDK reports each press; the loaded pages are asked in turn, until
// one deals with it.
class AndroidBackButtonManager : public MonoSingleton<AndroidBackButtonManager> {
    REFLECTED
public:
    void Register(AndroidBackButtonTrigger& trigger);
    void Unregister(const AndroidBackButtonTrigger& trigger);
    void BackToExit();

protected:
    void OnCreate() override;

private:
    std::vector<Ref<AndroidBackButtonTrigger>> m_triggers; // in the order in which the pages came
};

} // namespace Zephrun
