#include "platform/animation/StateBehaviour.h"

namespace platform {

DESCRIBE(StateBehaviour, Component, m_state)

} // namespace platform
