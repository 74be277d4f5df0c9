#pragma once

#include "core/systems/MonoSingleton.h"

namespace Zephrun {

// Asks for the player's age and consent before anything is sent or sold.
// PENDING: ZephrunLegalPlugin, LegalModule. Placeholder: it asks nothing and stores no answers.
class ZephrunLegalPlugin : public MonoSingleton<ZephrunLegalPlugin> {
    REFLECTED
public:
    bool AccessGranted() const { return m_accessGranted; }
    void RequestLegalModuleAccess();
    // Deletes the stored answers, so that the player is asked again.
    // PENDING: ZephrunLegalPlugin. Deletes nothing.
    static void DeleteSaveData() {}

private:
    bool m_accessGranted = false;
};

} // namespace Zephrun
