#pragma once

#include "platform/objects/Component.h"

namespace platform {

// Is notified when the Animator on the same object enters or leaves a given state.
class StateBehaviour : public Component {
    REFLECTED
public:
    std::string state; // the name of the state to listen for

protected:
    friend class Animator;

    virtual void OnStateEnter() {}
    virtual void OnStateExit() {}
};

} // namespace platform
