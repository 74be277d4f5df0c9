#pragma once

#include "core/objects/Visitor.h"

namespace Zephrun {

// The interface of track objects that accept a Visitor.
class Visitable {
public:
    virtual ~Visitable() = default;
    // Every concrete class implements this as `visitor.Visit(*this)`.
    virtual void Accept(Visitor& visitor) = 0;

    // Returns the object's first Visitable component, or null.
    static Visitable* Find(const Object& object);
};

} // namespace Zephrun
