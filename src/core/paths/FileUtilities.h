#pragma once

#include "core/text/StringExtensions.h"

namespace Zephrun {

class FileUtilities {
public:
    // What stands before the path in its address; a blank path answers itself.
    static std::string GetLocalFileUri(std::string_view path) {
        if (StringExtensions::IsBlank(path)) return std::string(path);
        return path.starts_with('/') ? "file://" : "file:///";
    }
    static std::string GetPathWithLocalFileUri(std::string_view path) {
        return GetLocalFileUri(path).append(path);
    }
};

} // namespace Zephrun
