#pragma once

#include "platform/data/SceneReader.h"
#include "platform/objects/Engine.h"

#include <filesystem>
#include <fstream>

// Parses XML into a template object, which is never active.
inline platform::Object& ReadXmlTemplate(std::string_view text) {
    const std::filesystem::path file =
        std::filesystem::temp_directory_path() / ("authored-" + std::to_string(getpid()) + ".xml");
    std::ofstream(file) << text;
    platform::Object& object =
        platform::SceneReader::ReadObject(file, platform::Engine::Get().TemplateScene());
    std::filesystem::remove(file);
    return object;
}

// Parses XML and copies the object into the active scene.
inline platform::Object& InstantiateXml(std::string_view text) { return ReadXmlTemplate(text).Copy(); }
