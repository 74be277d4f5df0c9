#pragma once

#include "core/Platform.h"

namespace Zephrun {

// Shows one mission with its progress and its prize.
// PENDING: MissionBox. Placeholder: it shows nothing, and no page has one.
class MissionBox : public Component {
    REFLECTED
public:
    void Refresh(bool /*bForce*/) {}
};

} // namespace Zephrun
