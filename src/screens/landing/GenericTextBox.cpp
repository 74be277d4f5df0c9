#include "screens/landing/GenericTextBox.h"

namespace Zephrun {

DESCRIBE(GenericTextBox, OverlayPage, SetText, m_textProperty)

} // namespace Zephrun
