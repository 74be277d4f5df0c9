#pragma once

#include "core/Platform.h"

#include <functional>
#include <string>

namespace Zephrun {

class JSONExtensions {
public:
    using ImportCallback = std::function<void(const std::string& text, const std::string& path)>;
    using TextCallback = std::function<void(const std::string& text)>;

    // Routines that read a file in a later frame and hand its text over. What cannot be read is logged and
    // gives an empty text.
    static Routine ImportJsonFile(std::string absolutePath, std::string relativePathToFile,
                                  ImportCallback callback);
    // From the program's own data.
    static Routine ImportJsonFile(std::string relativePathToFile, ImportCallback callback);
    // For a caller who knows the path. Here the callback may be none.
    static Routine ImportJsonFile(std::string absolutePath, std::string relativePathToFile,
                                  TextCallback callback);
    static Routine ImportJsonFile(std::string relativePathToFile, TextCallback callback);
};

} // namespace Zephrun
