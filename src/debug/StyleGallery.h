#pragma once

#include "core/Platform.h"

namespace Zephrun {

// Drives the scene "style_gallery", which shows the common styles and page templates to page authors. It
// opens the real menu background and menu bar around the gallery and adds a swatch for each named color.
class StyleGallery : public Component {
    REFLECTED
public:
    // Called by the sample price buttons.
    void Buy() { ++m_purchases; }

protected:
    void OnStart() override;

private:
    void AddSwatches();

    Ref<Object> m_swatch; // copied for each color
    int32_t m_purchases = 0;
};

} // namespace Zephrun
