#pragma once

#include "ui/binding/PropertyReference.h"

namespace Zephrun {

// Makes one value out of others each time it is read, so that a binding can show it: an heir lists Output.
template <class T>
class ValueConverter : public Component {
public:
    const T& Output() {
        m_output = Calculate();
        return m_output;
    }
    virtual T Calculate() = 0;

private:
    T m_output{};
};

} // namespace Zephrun
