#pragma once

#include "core/Platform.h"
#include "platform/data/Resources.h"

namespace Zephrun {

// Settings that exist once a class, in the file named after it: "Assets/Zephrun.Rings.Settings".
class Assets {
public:
    template <class T>
    static std::string GetResourcePath() {
        return "Assets/" + T::s_class.FullName();
    }
    // None when there is no such file; the caller then makes a T of its own.
    template <class T>
    static std::shared_ptr<T> Load() {
        return Resources::Load<T>(GetResourcePath<T>());
    }
};

} // namespace Zephrun
