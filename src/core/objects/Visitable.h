#pragma once

#include "core/objects/Visitor.h"

namespace Zephrun {

// What can be met on the track.
class Visitable {
public:
    virtual ~Visitable() = default;
    // Every concrete class answers with `visitor.Visit(*this)`.
    virtual void Accept(Visitor& visitor) = 0;

    // The first component of the object that can be visited, or none.
    static Visitable* Find(const Object& object);
};

} // namespace Zephrun
