#pragma once

#include "core/Platform.h"

namespace Zephrun {

// Activates the child whose name is `selected` and deactivates the others. Bind `selected` to choose between
// variants of a part of a page.
class ChildSelector : public Component {
    REFLECTED
public:
    const std::string& selected() const { return m_selected; }
    void SetSelected(const std::string& name);

private:
    std::string m_selected;
};

} // namespace Zephrun
