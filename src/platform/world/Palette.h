#pragma once

#include "platform/data/Asset.h"
#include "platform/drawing/Color.h"

#include <map>

namespace platform {

class Model;

// Colours by name, in which many models appear together: `<Palette leaf="#2F8F62" roof="#C8643C"/>`. One
// landscape thus serves several moods.
class Palette : public Asset {
    REFLECTED
public:
    static constexpr std::array<std::string_view, 1> FileExtensions{".xml"};
    static std::shared_ptr<Asset> LoadFile(const std::filesystem::path& file);

    // Takes the place of the colours that the model's files name alike. Made once, and kept with the palette.
    std::shared_ptr<Model> Recolor(const Model& model);

    const Color* Find(std::string_view name) const;

private:
    std::map<std::string, Color, std::less<>> m_colors;
    std::map<std::string, std::shared_ptr<Model>, std::less<>> m_painted; // by the model's name
};

} // namespace platform
