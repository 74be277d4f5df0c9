#include "publisher/legal/ZephrunLegalPlugin.h"

#include "core/events/PQEventDispatch.h"

namespace Zephrun {

DESCRIBE(ZephrunLegalPlugin, MonoSingleton<ZephrunLegalPlugin>)

void ZephrunLegalPlugin::RequestLegalModuleAccess() {
    // PENDING: ZephrunLegalPlugin, LegalModule. Grants access at once, without the legal flow.
    m_accessGranted = true;
    PQEventDispatch::GenerateEvent(EventNames::LegalAccessGranted);
}

} // namespace Zephrun
