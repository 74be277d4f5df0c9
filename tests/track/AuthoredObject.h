#pragma once

#include "platform/data/SceneReader.h"
#include "platform/objects/Engine.h"

#include <filesystem>
#include <fstream>

// An object from authored text, alive in the active scene.
inline platform::Object& MakeAuthored(const std::string& text) {
    const std::filesystem::path file =
        std::filesystem::temp_directory_path() / ("authored-" + std::to_string(getpid()) + ".xml");
    std::ofstream(file) << text;
    const platform::Object& object = platform::SceneReader::ReadObject(file, platform::Engine::Get().Shelf());
    std::filesystem::remove(file);
    return object.Copy();
}
