#pragma once

#include "platform/data/Asset.h"
#include "platform/drawing/Mesh.h"

namespace platform {

// A low-poly model, authored as shapes:
//
//     <Model suit="#2F5FC6">
//       <prism colour="#6B4A32" sides="6" lower="0.1" height="0.8"/>
//       <repeat count="3" at="0 0.5 0" scale="0.8 0.8 0.8">
//         <prism colour="#2E7D5B" sides="7" lower="0.7" upper="0" height="1"/>
//       </repeat>
//       <group at="0 2 0" rotation="0 45 0"><box colour="suit" size="1 0.2 1"/></group>
//       <include model="models/lamp" shade="#EF476F"/>
//     </Model>
//
// Shapes: box (size), prism (sides, lower, upper, height), ball (radius, sides), ring (radius, thickness,
// sides), quad and triangle (points). All but the last two stand on their origin and rise along y. Every
// element takes at, rotation and scale; `repeat` applies them once more to each copy. Attributes of the root
// name colours, which <include> may give anew: so one shape serves many suits.
class Model : public Asset {
    REFLECTED
public:
    static constexpr std::array<std::string_view, 1> FileEndings{".xml"};
    static std::shared_ptr<Asset> LoadFile(const std::filesystem::path& file);

    const Mesh& Shape() const { return m_mesh; }

private:
    friend class ModelReader;
    Mesh m_mesh;
};

} // namespace platform
