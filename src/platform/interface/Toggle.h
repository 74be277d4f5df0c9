#pragma once

#include "platform/interface/Pressable.h"
#include "platform/objects/EventList.h"

namespace platform {

class ToggleGroup;

// A switch that is on or off. It raises `onValueChanged` with the new value, whether the player or code
// changed it.
class Toggle : public Pressable {
    REFLECTED
public:
    bool isOn() const { return m_isOn; }
    void SetIsOn(bool isOn);
    Ref<Object> mark;       // active while the toggle is on
    Ref<ToggleGroup> group; // defaults to the one on the parent object, if there is one
    EventList onValueChanged = EventList::Of<bool>();
    EventList onClick = EventList::Of<>(); // raised after a change that the player made

    void OnPointerClick(const PointerEvent& event) override;

protected:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    bool m_isOn = false;
};

} // namespace platform
