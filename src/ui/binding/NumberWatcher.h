#pragma once

#include "platform/objects/EventList.h"
#include "ui/binding/PropertyReference.h"

namespace Zephrun {

// Raises an event when a number changes, so that a layout can animate it. Changes made while the component is
// disabled raise nothing.
//
//     <NumberWatcher m_numberInput="page.Rings" m_onIncrease="icon.Play(pop)"/>
class NumberWatcher : public Component {
    REFLECTED
protected:
    void OnEnable() override { m_lastNumber = Read(); }
    void OnFrame() override;

private:
    double Read();

    PropertyReference m_numberInput;
    EventList m_onIncrease;
    EventList m_onDecrease;
    double m_lastNumber = 0;
};

} // namespace Zephrun
