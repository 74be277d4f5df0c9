#include "platform/animation/StateBehaviour.h"

namespace platform {

DESCRIBE(StateBehaviour, Component, state)

} // namespace platform
