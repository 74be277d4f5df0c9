#pragma once

#include "platform/interface/Pressable.h"
#include "platform/objects/EventList.h"

namespace platform {

class ToggleGroup;

// Is on or off. Its change is told whoever makes it, with the new value.
class Toggle : public Pressable {
    REFLECTED
public:
    bool isOn() const { return m_isOn; }
    void SetIsOn(bool isOn);
    EventList onValueChanged = EventList::Of<bool>();

    void OnPointerClick(const PointerEvent& event) override;

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    bool m_isOn = false;
    Ref<Object> m_mark; // shown while it is on
    Ref<ToggleGroup> m_group;
};

} // namespace platform
