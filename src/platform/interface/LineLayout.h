#pragma once

#include "platform/interface/Layout.h"

namespace platform {

// Arranges the active children in a line. Their own rectangles give their position across the line. A child
// that stretches along the line is skipped, so it can be a background or an overlay.
class LineLayout : public Layout {
    REFLECTED
public:
    float before = 0; // padding before the first child
    float after = 0;  // padding after the last child
    float spacing = 0;
    bool grows = true; // resizes this rectangle to the line's length; the anchored edge stays in place
    // Seconds in which a growing line glides to its new length when children come or go. The last child stays
    // in place if the line is anchored to its end.
    float glide = 0;
    bool equalSizes = false; // the children share this rectangle's length equally; overrides `grows`

protected:
    void OnDisable() override;
    void LayOut() override;
    virtual int Axis() const = 0;

private:
    void ShareLength(float length) const;
    float GapBefore(float length);

    std::optional<float> m_length; // without the gap
    float m_gap = 0;               // at the latest change of the length
    double m_changeTime = 0;
};

// A column, from top to bottom.
class VerticalLayout : public LineLayout {
    REFLECTED
protected:
    int Axis() const override { return 1; }
};

// A row, from left to right.
class HorizontalLayout : public LineLayout {
    REFLECTED
protected:
    int Axis() const override { return 0; }
};

} // namespace platform
