#pragma once

#include "platform/interface/Layout.h"

namespace platform {

// Resizes the rectangle to the height of its text. The anchored edge stays in place.
class TextFitter : public Layout {
    REFLECTED
protected:
    void LayOut() override;
};

} // namespace platform
