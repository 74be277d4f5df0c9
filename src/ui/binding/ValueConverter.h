#pragma once

#include "ui/binding/PropertyReference.h"

namespace Zephrun {

// Base class for components that compute a value for bindings each time it is read. A subclass must list
// Output in its DESCRIBE.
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
