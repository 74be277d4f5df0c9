#include "screens/settings/UpdateGameDialog.h"

#include "platform/device/Device.h"
#include "platform/interface/Text.h"
#include "store/RateUs.h"

namespace Zephrun {

DESCRIBE(UpdateGameDialog, Component, Setup, OpenAppStore, AllowPlayToContinue, SetAllowPlayToContinue,
         m_idText)

void UpdateGameDialog::Setup() {
    m_allowPlayToContinue = false;
    if (m_idText) m_idText->Owner().SetActive(false);
}

void UpdateGameDialog::OpenAppStore() {
    if (const RateUs* const store = RateUs::Instance()) Device::OpenLink(store->StoreURL());
}

} // namespace Zephrun
