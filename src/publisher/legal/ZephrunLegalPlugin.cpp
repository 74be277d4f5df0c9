#include "publisher/legal/ZephrunLegalPlugin.h"

#include "core/events/PQEventDispatch.h"

namespace Zephrun {

DESCRIBE(ZephrunLegalPlugin, MonoSingleton<ZephrunLegalPlugin>)

void ZephrunLegalPlugin::RequestLegalModuleAccess() {
    m_accessGranted = true;
    PQEventDispatch::GenerateEvent(EventNames::LegalAccessGranted);
}

} // namespace Zephrun
