#pragma once

#include "core/Platform.h"

namespace Zephrun {

// Destroys its object some seconds of game time after its creation, or when it is told to.
class DestroyAfterTime : public Component {
    REFLECTED
public:
    void Destroy();

protected:
    void OnCreate() override;

private:
    float m_delayBeforeDestroy = 5;
};

} // namespace Zephrun
