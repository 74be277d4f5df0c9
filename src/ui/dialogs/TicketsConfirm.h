#pragma once

#include "core/systems/MonoSingleton.h"
#include "ui/binding/PropertyReference.h"

namespace Zephrun {

// The content of the dialog "ticketsconfirm", which says that the tickets were refilled or are already full.
class TicketsConfirm : public MonoSingleton<TicketsConfirm> {
    REFLECTED
public:
    // Call this before opening the dialog.
    static void SetRefilled(bool refilled);
    // Called by the page when it is shown.
    void ShowInfo();
    const std::string& m_title() const;

private:
    PropertyReference m_refilledText;
    PropertyReference m_maximumText;
};

} // namespace Zephrun
