#pragma once

#include "core/Platform.h"

namespace Zephrun {

// Destroys its object a set number of game-time seconds after creation, or when Destroy() is called.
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
