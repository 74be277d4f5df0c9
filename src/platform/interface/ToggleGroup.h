#pragma once

#include "platform/objects/Component.h"

namespace platform {

class Toggle;

// At most one of its toggles is on.
class ToggleGroup : public Component {
    REFLECTED
public:
    // Whether the player may switch the last one off. Code always may.
    bool canBeEmpty = false;

    bool IsAnyOn() const;
    void SwitchAllOff();

private:
    friend class Toggle;

    void Add(Toggle& toggle) { m_toggles.push_back(&toggle); }
    void Remove(Toggle& toggle);
    void SwitchOthersOff(const Toggle& remaining);

    std::vector<Ref<Toggle>> m_toggles; // that are switched on as components
};

} // namespace platform
