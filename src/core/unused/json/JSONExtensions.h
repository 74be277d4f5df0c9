#pragma once

#include "core/Platform.h"

#include <functional>
#include <string>

namespace Zephrun {

// Loads the text of JSON files in a coroutine.
class JSONExtensions {
public:
    using ImportCallback = std::function<void(const std::string& text, const std::string& path)>;
    using TextCallback = std::function<void(const std::string& text)>;

    // Reads the file in a later frame and passes its text to the callback. If the file cannot be read, logs
    // an error and passes an empty string. An empty `absolutePath` stands for the game's data folder.
    static Routine ImportJsonFile(std::string absolutePath, std::string relativePathToFile,
                                  ImportCallback callback);
    // Looks for the file in the game's data folder.
    static Routine ImportJsonFile(std::string relativePathToFile, ImportCallback callback);
    // Overloads whose callback does not receive the path. Here the callback may be null.
    static Routine ImportJsonFile(std::string absolutePath, std::string relativePathToFile,
                                  TextCallback callback);
    static Routine ImportJsonFile(std::string relativePathToFile, TextCallback callback);
};

} // namespace Zephrun
