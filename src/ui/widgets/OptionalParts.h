#pragma once

#include "core/Platform.h"
#include "platform/drawing/Color.h"

namespace platform {
class Text;
}

namespace Zephrun {

class Gradient;

// Changes to the elements that a layout may leave out. Nothing happens if the element is missing.

void ShowPart(const Ref<Object>& part, bool isShown);
template <class Part>
void ShowPart(const Ref<Part>& component, bool isShown) {
    if (component) component->Owner().SetActive(isShown);
}
void SetPartText(const Ref<Text>& part, std::string_view text);
void SetPartColour(const Ref<Text>& part, const Color& colour);
void SetPartColours(const Ref<Gradient>& part, const Color& start, const Color& end);

} // namespace Zephrun
