/*
 * Each helper tests its reference first, so a caller can set its parts without knowing which ones
 * the layout holds; a gradient's two colours are set as a pair.
 */
#include "ui/widgets/OptionalParts.h"

#include "platform/interface/Text.h"
#include "ui/effects/Gradient.h"

namespace Zephrun {

void ShowPart(const Ref<Object>& part, bool isShown) {
    if (part) part->SetActive(isShown);
}

void SetPartText(const Ref<Text>& part, std::string_view text) {
    if (part) part->text = text;
}

void SetPartColour(const Ref<Text>& part, const Color& colour) {
    if (part) part->color = colour;
}

void SetPartColours(const Ref<Gradient>& part, const Color& start, const Color& end) {
    if (!part) return;
    part->SetStartColour(start);
    part->SetEndColour(end);
}

} // namespace Zephrun
