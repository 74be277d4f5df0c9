#pragma once

#include "core/Platform.h"
#include "platform/animation/StateBehaviour.h"

namespace Zephrun {

// Switches between ball and skeleton when an animator enters or leaves a state. It always switches the
// running character's model, whichever character the animator belongs to.
class SMBCharacterHelper : public StateBehaviour {
    REFLECTED
public:
    enum class Operation { None = 0, SwitchToBall = 1, SwitchToSkeleton = 2 };

    Operation m_onEnterOperation = Operation::None;
    Operation m_onExitOperation = Operation::None;

protected:
    void OnStateEnter() override { Perform(m_onEnterOperation); }
    void OnStateExit() override { Perform(m_onExitOperation); }

private:
    static void Perform(Operation operation);
};

} // namespace Zephrun
