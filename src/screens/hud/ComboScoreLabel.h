#pragma once

#include "core/Platform.h"

namespace platform {
class Text;
}

namespace Zephrun {

// Shows the bonus of one combo step, such as "+120". Its clip calls Deactivate when it ends.
class ComboScoreLabel : public Component {
    REFLECTED
public:
    void Deactivate();

    std::string Score; // shown when the label is next enabled

protected:
    void OnCreate() override;
    void OnEnable() override;

private:
    Ref<Text> m_text;
};

} // namespace Zephrun
