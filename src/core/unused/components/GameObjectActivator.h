#pragma once

#include "core/Platform.h"

namespace Zephrun {

// Activates another object when this component starts.
class GameObjectActivator : public Component {
    REFLECTED
protected:
    void OnStart() override;

private:
    Ref<Object> m_objectToActivate;
};

} // namespace Zephrun
