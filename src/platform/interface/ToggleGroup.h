#pragma once

#include "platform/objects/Component.h"

namespace platform {

class Toggle;

// Makes toggles act as radio buttons: at most one of them is on.
class ToggleGroup : public Component {
    REFLECTED
public:
    // Whether the player can switch the last toggle off. Code always can.
    bool canBeEmpty = false;

    bool IsAnyOn() const { return Selected() != nullptr; }
    // The toggle that is on, or null.
    const Toggle* Selected() const;
    void SwitchAllOff();

private:
    friend class Toggle;

    void Add(Toggle& toggle) { m_toggles.push_back(&toggle); }
    void Remove(Toggle& toggle);
    void SwitchOthersOff(const Toggle& remaining);

    std::vector<Ref<Toggle>> m_toggles; // the enabled toggles
};

} // namespace platform
