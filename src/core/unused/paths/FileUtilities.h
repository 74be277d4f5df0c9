#pragma once

#include "core/text/StringExtensions.h"

namespace Zephrun {

// Converts file paths to file URIs.
class FileUtilities {
public:
    // Returns the prefix that turns the path into a URI. A blank path is returned unchanged.
    static std::string GetLocalFileUri(std::string_view path) {
        if (StringExtensions::IsBlank(path)) return std::string(path);
        return path.starts_with('/') ? "file://" : "file:///";
    }
    static std::string GetPathWithLocalFileUri(std::string_view path) {
        return GetLocalFileUri(path).append(path);
    }
};

} // namespace Zephrun
