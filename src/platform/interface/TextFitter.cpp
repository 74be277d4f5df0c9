#include "platform/interface/TextFitter.h"

#include "platform/interface/Rectangle.h"
#include "platform/interface/Text.h"
#include "platform/objects/Object.h"

namespace platform {

DESCRIBE(TextFitter, Layout)

void TextFitter::LayOut() {
    auto* rectangle = Get<Rectangle>();
    auto* text = Get<Text>();
    if (!rectangle || !text) return;
    text->minSize = 0; // the rectangle grows, so the text never has to shrink
    rectangle->ResizeFromAnchor({rectangle->Size().x, text->Height()});
}

} // namespace platform
