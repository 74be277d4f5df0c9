#pragma once

#include "core/systems/MonoSingleton.h"

namespace Zephrun {

// Opens a page of the merchandise shop. It is visible only in the countries where the shop sells.
class MerchandiseButton : public Component {
    REFLECTED
public:
    void Click();

protected:
    void OnEnable() override;

private:
    bool m_active = true;
    std::string m_url;
};

// Knows the countries where the merchandise shop sells.
class MerchandiseButtonsController : public MonoSingleton<MerchandiseButtonsController> {
    REFLECTED
public:
    // Also false without an instance.
    static bool IsActiveInCurrentCountry();

private:
    std::vector<std::string> m_countriesActive; // two-letter region codes
};

} // namespace Zephrun
