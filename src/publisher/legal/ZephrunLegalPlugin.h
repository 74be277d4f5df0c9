#pragma once

#include "core/systems/MonoSingleton.h"

namespace Zephrun {

// Asks for the player's age and consent before anything is sent or sold. Will run the legal flow with its
// stored answers; until that is built, access is granted at the first request.
class ZephrunLegalPlugin : public MonoSingleton<ZephrunLegalPlugin> {
    REFLECTED
public:
    bool AccessGranted() const { return m_accessGranted; }
    void RequestLegalModuleAccess();
    // Deletes the stored answers, so that the player is asked again.
    static void DeleteSaveData() {}

private:
    bool m_accessGranted = false;
};

} // namespace Zephrun
