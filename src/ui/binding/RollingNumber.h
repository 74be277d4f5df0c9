#pragma once

#include "ui/binding/ValueConverter.h"

namespace Zephrun {

// Counts towards a number whenever that number changes: <RollingNumber m_numberInput="page.Rings"/>.
// Changes made while the component is disabled appear at once, without counting.
class RollingNumber : public ValueConverter<int64_t> {
    REFLECTED
public:
    int64_t Calculate() override;

protected:
    void OnEnable() override { m_from = m_to = m_numberInput.GetNumber(); }
    void OnFrame() override;

private:
    PropertyReference m_numberInput;
    float m_duration = 0.5f; // seconds
    int64_t m_from = 0;
    int64_t m_to = 0;
    float m_time = 0;
};

} // namespace Zephrun
