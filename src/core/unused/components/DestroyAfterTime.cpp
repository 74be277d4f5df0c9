#include "core/unused/components/DestroyAfterTime.h"

#include "platform/objects/Object.h"

namespace Zephrun {

DESCRIBE(DestroyAfterTime, Component, m_delayBeforeDestroy, Destroy)

void DestroyAfterTime::OnCreate() { Object::Destroy(&Owner(), m_delayBeforeDestroy); }

void DestroyAfterTime::Destroy() { Object::Destroy(&Owner()); }

} // namespace Zephrun
