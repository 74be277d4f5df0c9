#pragma once

#include "platform/data/SceneReader.h"
#include "platform/objects/Engine.h"

#include <filesystem>
#include <fstream>

// From authored text, as a template that is never alive.
inline platform::Object& ReadAuthored(const std::string& text) {
    const std::filesystem::path file =
        std::filesystem::temp_directory_path() / ("authored-" + std::to_string(getpid()) + ".xml");
    std::ofstream(file) << text;
    platform::Object& object = platform::SceneReader::ReadObject(file, platform::Engine::Get().Shelf());
    std::filesystem::remove(file);
    return object;
}

// A copy of such a template in the active scene.
inline platform::Object& MakeAuthored(const std::string& text) { return ReadAuthored(text).Copy(); }
