#pragma once

#include "platform/objects/Component.h"

namespace platform {

// Is notified when the Animator on the same object enters or leaves a given state.
class StateBehaviour : public Component {
    REFLECTED
protected:
    virtual void OnStateEnter() {}
    virtual void OnStateExit() {}

private:
    friend class Animator;

    std::string m_state;
};

} // namespace platform
