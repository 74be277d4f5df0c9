#pragma once

#include "core/Platform.h"

namespace Zephrun {

// Destroys its object when m_destroyGameObject is set, so that an A/B test can remove the object.
class ABGameObjectDestroyer : public Component {
    REFLECTED
protected:
    void OnFrame() override;

private:
    bool m_destroyGameObject = false;
};

} // namespace Zephrun
