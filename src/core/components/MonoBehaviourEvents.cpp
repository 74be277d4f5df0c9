/*
 * Registers both event lists by field name for reflection.
 */
#include "core/components/MonoBehaviourEvents.h"

namespace Zephrun {

DESCRIBE(MonoBehaviourEvents, Component, m_onEnable, m_onDisable)

} // namespace Zephrun
