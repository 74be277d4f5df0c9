#pragma once

#include "core/Platform.h"

namespace Zephrun {

class PlayerStateWriter;

// Gives each new player a profile that has finished the tutorial, and no premium rings.
class FinishedTutorial : public Component {
    REFLECTED
protected:
    void OnCreate() override;

private:
    void Event_PlayerStateCreated(PlayerStateWriter& writer);
};

} // namespace Zephrun
