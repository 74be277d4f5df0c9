#include "platform/world/Palette.h"

#include "platform/data/DataFile.h"
#include "platform/data/FieldReader.h"
#include "platform/world/Model.h"

namespace platform {

DESCRIBE_ASSET(Palette, Asset)

std::shared_ptr<Asset> Palette::LoadFile(const std::filesystem::path& path) {
    const DataFile file(path);
    FieldReader reader(file);
    auto palette = std::make_shared<Palette>();
    for (const pugi::xml_attribute attribute : file.Root().attributes()) {
        palette->m_colors.emplace(attribute.name(), reader.ReadValue<Color>(file.Root(), attribute.value()));
    }
    return palette;
}

const Color* Palette::Find(std::string_view name) const {
    const auto found = m_colors.find(name);
    return found == m_colors.end() ? nullptr : &found->second;
}

const std::shared_ptr<Mesh>& Palette::Recolor(const Model& model) {
    std::shared_ptr<Mesh>& recolored = m_recolored[model.Name()];
    if (!recolored) recolored = Model::Build(model.m_file, this);
    return recolored;
}

} // namespace platform
