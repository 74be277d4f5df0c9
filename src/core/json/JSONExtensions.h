#pragma once

#include "core/Platform.h"

#include <functional>
#include <string>

namespace Zephrun {

class JSONExtensions {
public:
    using ImportCallback = std::function<void(const std::string& text, const std::string& path)>;

    // Routines that read a file in a later frame and hand its text over. What cannot be read is logged and
    // gives an empty text.
    static Routine ImportJsonFile(std::string absolutePath, std::string relativePathToFile,
                                  ImportCallback callback);
    // From the program's own data.
    static Routine ImportJsonFile(std::string relativePathToFile, ImportCallback callback);
};

} // namespace Zephrun
