#pragma once

#include "core/Platform.h"

namespace platform {
class Text;
}

namespace Zephrun {

// Shows how many of today's premium rings the player has collected.
class KorrinRingsLabel : public Component {
    REFLECTED
public:
    void UpdateText();

protected:
    void OnEnable() override { UpdateText(); }

private:
    Ref<Text> m_Text; // the text on this object, unless the layout names another
};

} // namespace Zephrun
