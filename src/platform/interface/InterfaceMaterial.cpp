/*
 * Loads an interface material from the root element of its XML file. The `shader` attribute must
 * name one of three permitted shaders, and the material's values keep their defaults, to be
 * changed later in code.
 */
#include "platform/interface/InterfaceMaterial.h"

#include "platform/data/FieldReader.h"

namespace platform {

DESCRIBE_ASSET(InterfaceMaterial, Asset)

std::shared_ptr<Asset> InterfaceMaterial::LoadFile(const std::filesystem::path& path) {
    using enum Material::Shader;
    const DataFile file(path);
    const pugi::xml_node root = file.Root();
    const auto shader = FieldReader(file).ReadValue<Material::Shader>(root, root.attribute("shader").value());
    if (shader != Interface && shader != Greyscale && shader != Chevrons)
        file.Fail(root, "the shader of an interface material must be Interface, Greyscale or Chevrons");
    auto material = std::make_shared<InterfaceMaterial>();
    material->m_material.Kind = shader;
    return material;
}

} // namespace platform
