#pragma once

#include "core/Platform.h"

namespace Zephrun {

// The content of the dialog "purchase_confirmed": it shows the texts of a new purchase or of a restored one.
class UIPurchasePopupHelper : public Component {
    REFLECTED
public:
    // A purchase without real money sends no data.
    void OnShow() { OnShow(false); }
    void OnShow(bool isRestored);

private:
    std::vector<Ref<Object>> m_purchaseText;
    std::vector<Ref<Object>> m_restoreText;
};

} // namespace Zephrun
