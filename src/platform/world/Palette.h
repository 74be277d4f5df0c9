#pragma once

#include "platform/data/Asset.h"
#include "platform/drawing/Color.h"

#include <map>

namespace platform {

class Mesh;
class Model;

// Named colours that many models share: `<Palette leaf="#2F8F62" roof="#C8643C"/>`. With different palettes,
// one landscape can have several moods.
class Palette : public Asset {
    REFLECTED
public:
    static constexpr std::array<std::string_view, 1> FileExtensions{".xml"};
    static std::shared_ptr<Asset> LoadFile(const std::filesystem::path& file);

    // Returns the model's mesh, with the named colours replaced by those of the palette. The result is
    // cached.
    const std::shared_ptr<Mesh>& Recolor(const Model& model);

    const Color* Find(std::string_view name) const;

private:
    std::map<std::string, Color, std::less<>> m_colors;
    std::map<std::string, std::shared_ptr<Mesh>, std::less<>> m_recolored; // by the model's name
};

} // namespace platform
