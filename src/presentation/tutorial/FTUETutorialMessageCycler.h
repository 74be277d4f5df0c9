#pragma once

#include "core/Platform.h"

namespace Zephrun {

// Shows one of several tutorial messages, and moves on to the next one each time it is hidden. Each run
// begins with the first message.
class FTUETutorialMessageCycler : public Component {
    REFLECTED
protected:
    void OnCreate() override;
    void OnDisable() override;
    void OnDestroy() override;

private:
    void Event_StartRunning();
    // A checkpoint asks for the previous message again. Only the cycler that moved on last reacts.
    void Event_RewindTutorialMessage();
    void ShowMessage(std::ptrdiff_t index);

    std::vector<Ref<Object>> m_mesageElements;
    std::ptrdiff_t m_index = 0;
};

} // namespace Zephrun
