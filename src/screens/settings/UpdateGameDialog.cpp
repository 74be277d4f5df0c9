/*
 * Opens the game's store address or supplies it as text. Setup() withdraws the permission to play
 * on, so SetAllowPlayToContinue(true) has to follow it.
 */
#include "screens/settings/UpdateGameDialog.h"

#include "platform/device/Device.h"
#include "platform/interface/Text.h"
#include "store/RateUs.h"

namespace Zephrun {

DESCRIBE(UpdateGameDialog, Component, Setup, OpenAppStore, StoreAddress, AllowPlayToContinue,
         SetAllowPlayToContinue, m_idText)

void UpdateGameDialog::Setup() {
    m_allowPlayToContinue = false;
    if (m_idText) m_idText->Owner().SetActive(false);
}

const std::string& UpdateGameDialog::StoreAddress() const {
    // Static, because the method returns a reference that must stay valid after the call.
    static const std::string none;
    const RateUs* const store = RateUs::Instance();
    return store ? store->StoreURL() : none;
}

void UpdateGameDialog::OpenAppStore() { Device::OpenLink(StoreAddress()); }

} // namespace Zephrun
