#pragma once

#include "platform/data/Asset.h"
#include "platform/drawing/Mesh.h"

namespace platform {

class Palette;

// A low-poly model, authored as shapes:
//
//     <Model suit="#2F5FC6">
//       <prism color="#6B4A32" sides="6" lower="0.1" height="0.8"/>
//       <repeat count="3" at="0 0.5 0" scale="0.8 0.8 0.8">
//         <prism color="#2E7D5B" sides="7" lower="0.7" upper="0" height="1"/>
//       </repeat>
//       <group at="0 2 0" rotation="0 45 0"><box color="suit" size="1 0.2 1"/></group>
//       <include model="models/lamp" shade="#EF476F"/>
//     </Model>
//
// The shapes and their attributes (see MeshBuilder): box (size), prism (sides, lower, upper, height), lathe
// (sides, profile, round), ball (radius, sides), ring (radius, thickness, sides), disc (sides, radius,
// second), rod (points, thickness), ridge (radius, foot, heights, second), quad and triangle (points). Every
// element takes at, rotation and scale; <repeat> adds them for each copy. `second` defaults to `color`.
//
// <land> (section, from, to, rows, hills, second; see HeightField) places its children on its surface. Inside
// it, <scatter> distributes models over the surface (models, count, size, and from and to as x and z).
//
// The root's attributes define named colours. An <include> or a Palette can override them, so one model
// serves many colour schemes. Fully transparent shapes are skipped, so a palette can toggle parts.
class Model : public Asset {
    REFLECTED
public:
    static constexpr std::array<std::string_view, 1> FileExtensions{".xml"};
    // Only notes the file, because most models are only shown with the colours of a palette.
    static std::shared_ptr<Asset> LoadFile(const std::filesystem::path& file);
    // Builds the mesh of a file, with the palette's colours if there is one. Throws an Error if the file is
    // broken.
    static std::shared_ptr<Mesh> Build(const std::filesystem::path& file, const Palette* palette = nullptr);
    // How many meshes have been built. A run must build none.
    static int BuildCount();

    // The mesh in the model's own colours, which all users share. The first call builds it.
    Mesh& Geometry() const;

private:
    friend class Palette;
    std::filesystem::path m_file;
    mutable std::shared_ptr<Mesh> m_mesh;
};

} // namespace platform
