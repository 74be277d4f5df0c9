#pragma once

#include "platform/interface/Layout.h"

namespace platform {

// Arranges the active children in rows, from left to right and from top to bottom. The columns share the
// width, and every child is centered in its column. All rows are as high as the first child. A child that
// stretches in both directions is skipped, so it can be a background.
class GridLayout : public Layout {
    REFLECTED
public:
    int columns = 4;
    float before = 0;  // padding above the first row
    float after = 0;   // padding below the last row
    float spacing = 0; // between two rows
    bool grows = true; // resizes this rectangle to the height of the rows; the anchored edge stays in place

protected:
    void LayOut() override;
};

} // namespace platform
