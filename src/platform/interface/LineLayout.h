#pragma once

#include "platform/interface/Layout.h"

namespace platform {

// Lines the active children up and leaves them their sizes. Across the line they stand where their own
// rectangles say. One that stretches along the line is no part of it but lies behind it, or over it.
class LineLayout : public Layout {
    REFLECTED
public:
    float before = 0; // left free in front of the first
    float after = 0;  // and behind the last
    float spacing = 0;
    bool grows = true; // the own rectangle becomes as long as the line, away from the edge that it is tied to

protected:
    void LayOut() override;
    virtual int Axis() const = 0;
};

// From the top down.
class VerticalLayout : public LineLayout {
    REFLECTED
protected:
    int Axis() const override { return 1; }
};

// From the left to the right.
class HorizontalLayout : public LineLayout {
    REFLECTED
protected:
    int Axis() const override { return 0; }
};

} // namespace platform
