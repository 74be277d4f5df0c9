/*
 * Hides the object on enabling if the button is switched off or the country is not on the list,
 * and otherwise lets a click report to telemetry and open the link. The list belongs to the
 * controller singleton, so all buttons share it.
 */
#include "ui/store/MerchandiseButton.h"

#include "analytics/Telemetry.h"
#include "platform/device/Device.h"
#include "platform/text/Unicode.h"
#include "publisher/plugin/Utils.h"

namespace Zephrun {

DESCRIBE(MerchandiseButton, Component, Click, m_active, m_url)
DESCRIBE(MerchandiseButtonsController, MonoSingleton<MerchandiseButtonsController>, m_countriesActive)

namespace {

// Returns the second part of a locale such as "en_US", or an empty string.
std::string_view CountryOfLocale(std::string_view locale) {
    const std::size_t separator = locale.find('_');
    // Exactly one separator is accepted: "en_US" gives "US", while "en" and "zh_Hans_CN" give an
    // empty string, so a script is not taken for a country.
    if (separator == locale.npos || locale.find('_', separator + 1) != locale.npos) return {};
    return locale.substr(separator + 1);
}

} // namespace

void MerchandiseButton::OnEnable() {
    if (!m_active || !MerchandiseButtonsController::IsActiveInCurrentCountry()) Owner().SetActive(false);
}

void MerchandiseButton::Click() {
    Telemetry::MerchandiseButtonPressed();
    Device::OpenLink(m_url);
}

bool MerchandiseButtonsController::IsActiveInCurrentCountry() {
    if (IsNull()) return false;
    std::string country = ToLower(Device::Region());
    // The locale is only a fallback for a device that reports no region. If neither names a
    // country, the answer is false.
    if (country.empty()) country = ToLower(CountryOfLocale(Utils::GetDeviceLocale()));
    return !country.empty() && std::ranges::any_of(Instance()->m_countriesActive, [&](const auto& active) {
        return ToLower(active) == country;
    });
}

} // namespace Zephrun
