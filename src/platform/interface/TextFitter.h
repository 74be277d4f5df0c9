#pragma once

#include "platform/interface/Layout.h"

namespace platform {

// The rectangle becomes as high as the text in it, away from the edge that it is tied to.
class TextFitter : public Layout {
    REFLECTED
protected:
    void LayOut() override;
};

} // namespace platform
