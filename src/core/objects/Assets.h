#pragma once

#include "core/Platform.h"
#include "platform/data/Resources.h"

namespace Zephrun {

// Loads settings assets that exist once per class, from a file named after the class,
// such as "Assets/Zephrun.Rings.Settings".
class Assets {
public:
    static constexpr std::string_view AssetResourcePath = "Assets";

    template <class T>
    static std::string GetResourcePath() {
        return std::string(AssetResourcePath).append("/").append(T::s_class.FullName());
    }
    // Returns null if the file does not exist. The caller then creates a default T.
    template <class T>
    static std::shared_ptr<T> Load() {
        return Resources::Load<T>(GetResourcePath<T>());
    }
};

} // namespace Zephrun
