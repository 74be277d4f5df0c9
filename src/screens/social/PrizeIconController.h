#pragma once

#include "core/Platform.h"
#include "store/catalogue/VendorProduct.h"

namespace Zephrun {

// Shows the icon of a prize's category. A prize without an icon here shows none.
class PrizeIconController : public Component {
    REFLECTED
public:
    void RefreshImageWithType(VendorProduct::ProductCategory category);

private:
    Ref<Object> m_goldRingIcon;
    Ref<Object> m_korrinRingIcon;
    Ref<Object> m_xpIcon;
    Ref<Object> m_vipIcon;
};

} // namespace Zephrun
