#include "platform/world/Model.h"

#include "platform/data/DataFile.h"
#include "platform/data/FieldReader.h"
#include "platform/data/Resources.h"
#include "platform/drawing/MeshBuilder.h"

#include <map>

#include <glm/gtc/matrix_transform.hpp>

namespace platform {

DESCRIBE_ASSET(Model, Asset)

// Builds the mesh of one file and of those that it includes.
class ModelReader : private FieldReader {
public:
    using Colours = std::map<std::string, Colour, std::less<>>;

    ModelReader(const DataFile& file, MeshBuilder& builder, Colours given)
        : FieldReader(file), m_builder(builder), m_colours(std::move(given)) {}

    void Read(const glm::mat4& place) {
        for (const pugi::xml_attribute attribute : m_file.Root().attributes()) {
            m_colours.emplace(attribute.name(), ReadValue<Colour>(m_file.Root(), attribute.value()));
        }
        ReadChildren(m_file.Root(), place);
    }

    static std::shared_ptr<Asset> Load(const std::filesystem::path& path) {
        const DataFile file(path);
        MeshBuilder builder;
        ModelReader(file, builder, {}).Read(glm::mat4(1));
        auto model = std::make_shared<Model>();
        builder.Build(model->m_mesh);
        return model;
    }

private:
    template <class T>
    T Get(pugi::xml_node node, const char* name, const T& otherwise) {
        const pugi::xml_attribute attribute = node.attribute(name);
        return attribute ? ReadValue<T>(node, attribute.value()) : otherwise;
    }

    glm::mat4 PlaceOf(pugi::xml_node node) {
        const glm::mat4 turned = glm::translate(glm::mat4(1), Get(node, "at", glm::vec3(0))) *
                                 glm::mat4_cast(Get(node, "rotation", glm::quat(1, 0, 0, 0)));
        return glm::scale(turned, Get(node, "scale", glm::vec3(1)));
    }

    Colour ColourOf(pugi::xml_node node, std::string_view text) {
        const auto named = m_colours.find(text);
        return named != m_colours.end() ? named->second : ReadValue<Colour>(node, text);
    }

    void ReadChildren(pugi::xml_node node, const glm::mat4& place) {
        for (const pugi::xml_node child : node.children()) {
            if (child.type() == pugi::node_element) ReadElement(child, place);
        }
    }

    void ReadElement(pugi::xml_node node, const glm::mat4& around) {
        const std::string_view kind = node.name();
        const glm::mat4 own = PlaceOf(node);
        if (kind == "group") return ReadChildren(node, around * own);
        if (kind == "include") return Include(node, around * own);
        if (kind == "repeat") {
            glm::mat4 place = around;
            for (int i = Get(node, "count", 1); i > 0; --i, place = place * own) ReadChildren(node, place);
            return;
        }
        if (const pugi::xml_attribute colour = node.attribute("colour"))
            m_builder.Paint(ColourOf(node, colour.value()));
        m_builder.Place(around * own);
        AddShape(node, kind);
    }

    void AddShape(pugi::xml_node node, std::string_view kind) {
        if (kind == "box") {
            m_builder.Box(Get(node, "size", glm::vec3(1)));
        } else if (kind == "prism") {
            const float lower = Get(node, "lower", 0.5f);
            m_builder.Prism(Get(node, "sides", 6), lower, Get(node, "upper", lower),
                            Get(node, "height", 1.0f));
        } else if (kind == "ball") {
            m_builder.Ball(Get(node, "radius", 0.5f), Get(node, "sides", 8));
        } else if (kind == "ring") {
            m_builder.Ring(Get(node, "radius", 0.5f), Get(node, "thickness", 0.1f), Get(node, "sides", 12));
        } else if (kind == "quad" || kind == "triangle") {
            AddFlat(node, kind == "quad" ? 4 : 3);
        } else {
            m_file.Fail(
                node, "<" + std::string(kind) +
                          "> is no shape: box, prism, ball, ring, quad, triangle, group, repeat or include");
        }
    }

    void AddFlat(pugi::xml_node node, std::size_t corners) {
        std::array<glm::vec3, 4> points;
        if (!ParseFloats(node.attribute("points").value(), {&points[0].x, 3 * corners})) {
            m_file.Fail(node, "points are " + std::to_string(3 * corners) + " numbers");
        }
        if (corners == 4)
            m_builder.Quad(points[0], points[1], points[2], points[3]);
        else
            m_builder.Triangle(points[0], points[1], points[2]);
    }

    void Include(pugi::xml_node node, const glm::mat4& place) {
        const char* path = node.attribute("model").value();
        const std::optional<std::filesystem::path> found = Resources::FindFile(path);
        if (!found) m_file.Fail(node, "there is no model \"" + std::string(path) + "\"");
        Colours colours;
        for (const pugi::xml_attribute attribute : node.attributes()) {
            static constexpr std::array<std::string_view, 4> own{"model", "at", "rotation", "scale"};
            if (std::ranges::find(own, attribute.name()) != own.end()) continue;
            colours.emplace(attribute.name(), ColourOf(node, attribute.value()));
        }
        const DataFile file(*found);
        ModelReader(file, m_builder, std::move(colours)).Read(place);
    }

    MeshBuilder& m_builder;
    Colours m_colours;
};

std::shared_ptr<Asset> Model::LoadFile(const std::filesystem::path& file) { return ModelReader::Load(file); }

} // namespace platform
