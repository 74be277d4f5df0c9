#pragma once

#include "platform/data/Asset.h"
#include "platform/drawing/Material.h"

namespace platform {

// The shader of a graphic, and the values that it reads: `<image material="greyscale"/>` names a file in
// `data/materials`. All graphics that name one file share its values.
class InterfaceMaterial : public Asset {
    REFLECTED
public:
    static constexpr std::array<std::string_view, 1> FileExtensions{".xml"};
    static constexpr std::string_view Folder = "materials"; // optional in paths
    // Reads `<InterfaceMaterial shader="Greyscale"/>`. Throws DataError.
    static std::shared_ptr<Asset> LoadFile(const std::filesystem::path& path);

    // A changed value takes effect in the next frame, without rebuilding any graphic.
    ShaderValues& Values() { return m_material.Values; }
    const Material& ForDrawing() const { return m_material; }

private:
    Material m_material{.Kind = Material::Shader::Interface};
};

} // namespace platform
