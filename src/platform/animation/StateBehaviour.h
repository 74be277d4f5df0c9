#pragma once

#include "platform/objects/Component.h"

namespace platform {

// Hears when the animator on its object enters and leaves a state.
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
