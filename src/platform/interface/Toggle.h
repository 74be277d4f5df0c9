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
    Ref<Object> mark;       // active while the toggle is on
    Ref<ToggleGroup> group; // joined when the toggle is enabled
    EventList onValueChanged = EventList::Of<bool>();

    void OnPointerClick(const PointerEvent& event) override;

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    bool m_isOn = false;
};

} // namespace platform
