#pragma once

#include "core/Platform.h"
#include "platform/interface/Layout.h"

namespace platform {
class Rectangle;
class Text;
} // namespace platform

namespace Zephrun {

// Centers an icon and a one-line label side by side in its rectangle, as on a price button. It uses the first
// active icon; without one, the label gets the whole width.
class IconLabel : public Layout {
    REFLECTED
protected:
    void LayOut() override;

private:
    std::vector<Ref<Rectangle>> m_icons; // children, anchored at the center
    Ref<Text> m_label;                   // a child, anchored at the center
    float m_spacing = 6;
};

} // namespace Zephrun
