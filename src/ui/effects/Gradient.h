#pragma once

#include "core/Platform.h"
#include "platform/drawing/Color.h"

namespace Zephrun {

// Colours the graphic on its object with a linear gradient.
// PENDING: Gradient. Placeholder: it stores its two colours, but does not change the graphic.
class Gradient : public Component {
    REFLECTED
public:
    const Color& StartColour() const { return m_start; }
    void SetStartColour(const Color& color) { m_start = color; }
    const Color& EndColour() const { return m_end; }
    void SetEndColour(const Color& color) { m_end = color; }

private:
    Color m_start;
    Color m_end;
};

} // namespace Zephrun
