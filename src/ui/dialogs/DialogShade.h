#pragma once

#include "core/Platform.h"

namespace Zephrun {

// Fades the shade behind the dialogs, a canvas group on its own object. It appears with the first dialog and
// fades out together with the last one.
class DialogShade : public Component {
    REFLECTED
protected:
    void OnLate() override;
};

} // namespace Zephrun
