#pragma once

#include "core/Platform.h"

namespace Zephrun {

// Switches another object on when it starts itself.
class GameObjectActivator : public Component {
    REFLECTED
protected:
    void OnStart() override;

private:
    Ref<Object> m_objectToActivate;
};

} // namespace Zephrun
