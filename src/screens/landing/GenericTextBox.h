#pragma once

#include "ui/binding/PropertyReference.h"
#include "ui/pages/OverlayPage.h"

namespace Zephrun {

// An overlay that shows one string, set by the caller.
class GenericTextBox : public OverlayPage {
    REFLECTED
public:
    void SetText(const std::string& text) { m_textProperty.Set(text); }

private:
    PropertyReference m_textProperty;
};

} // namespace Zephrun
