#include "platform/world/Model.h"

#include "platform/data/DataFile.h"
#include "platform/data/FieldReader.h"
#include "platform/data/Resources.h"
#include "platform/drawing/MeshBuilder.h"
#include "platform/world/HeightField.h"
#include "platform/world/Palette.h"

#include <map>

#include <glm/gtc/matrix_transform.hpp>

namespace platform {

DESCRIBE_ASSET(Model, Asset)

namespace {

// What the readers of a model and of those that it includes share.
struct Building {
    const Palette* Colors = nullptr;
    MeshBuilder Shapes;
    int Depth = 0;                                                          // of models within models
    bool IsVisible = true;                                                  // what has the present colour
    std::map<std::string, std::unique_ptr<DataFile>, std::less<>> Included; // a wood has many equal trees
};

} // namespace

// Adds the shapes of one file, and of those that it includes, to a mesh.
class ModelReader : private FieldReader {
public:
    using Colors = std::map<std::string, Color, std::less<>>;

    ModelReader(const DataFile& file, Building& building, Colors given)
        : FieldReader(file), m_building(building), m_colors(std::move(given)) {}

    void Read(const glm::mat4& place) {
        const Palette* palette = m_building.Colors;
        for (const pugi::xml_attribute attribute : m_file.Root().attributes()) {
            const Color* painted = palette ? palette->Find(attribute.name()) : nullptr;
            m_colors.emplace(attribute.name(),
                             painted ? *painted : ReadValue<Color>(m_file.Root(), attribute.value()));
        }
        ReadChildren(m_file.Root(), place);
    }

    static std::shared_ptr<Model> Load(const std::filesystem::path& path, const Palette* palette) {
        const DataFile file(path);
        Building building{.Colors = palette};
        ModelReader(file, building, {}).Read(glm::mat4(1));
        auto model = std::make_shared<Model>();
        building.Shapes.Build(model->m_mesh);
        return model;
    }

private:
    template <class T>
    T Get(pugi::xml_node node, const char* name, const T& otherwise) {
        const pugi::xml_attribute attribute = node.attribute(name);
        return attribute ? ReadValue<T>(node, attribute.value()) : otherwise;
    }

    template <class T>
    T Need(pugi::xml_node node, const char* name) {
        const pugi::xml_attribute attribute = node.attribute(name);
        if (!attribute) m_file.Fail(node, "\"" + std::string(name) + "\" is missing");
        return ReadValue<T>(node, attribute.value());
    }

    glm::mat4 PlaceOf(pugi::xml_node node) {
        const glm::mat4 turned = glm::translate(glm::mat4(1), Get(node, "at", glm::vec3(0))) *
                                 glm::mat4_cast(Get(node, "rotation", glm::quat(1, 0, 0, 0)));
        return glm::scale(turned, Get(node, "scale", glm::vec3(1)));
    }

    Color ColorOf(pugi::xml_node node, std::string_view text) {
        const auto named = m_colors.find(text);
        return named != m_colors.end() ? named->second : ReadValue<Color>(node, text);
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
        if (kind == "include") return Include(node, node.attribute("model").value(), around * own);
        if (kind == "repeat") {
            glm::mat4 place = around;
            for (int i = Get(node, "count", 1); i > 0; --i, place = place * own) ReadChildren(node, place);
            return;
        }
        if (const pugi::xml_attribute color = node.attribute("colour")) {
            const Color paint = ColorOf(node, color.value());
            m_building.IsVisible = paint.A > 0;
            m_building.Shapes.SetColor(paint);
        }
        if (!m_building.IsVisible) return;
        m_building.Shapes.SetTransform(around * own);
        if (kind == "land") return AddLand(node, around * own);
        AddShape(node, kind);
    }

    void AddShape(pugi::xml_node node, std::string_view kind) {
        MeshBuilder& shapes = m_building.Shapes;
        const int sides = Get(node, "sides", 8);
        const float radius = Get(node, "radius", 0.5f);
        if (kind == "box") {
            shapes.Box(Get(node, "size", glm::vec3(1)));
        } else if (kind == "prism") {
            const float lower = Get(node, "lower", 0.5f);
            shapes.Prism(sides, lower, Get(node, "upper", lower), Get(node, "height", 1.0f));
        } else if (kind == "lathe") {
            shapes.Lathe(sides, Need<std::vector<glm::vec2>>(node, "profile"), Get(node, "round", false));
        } else if (kind == "ball") {
            shapes.Ball(radius, sides);
        } else if (kind == "ring") {
            shapes.Ring(radius, Get(node, "thickness", 0.1f), sides);
        } else if (kind == "disc") {
            shapes.Disc(sides, radius, SecondColor(node));
        } else if (kind == "rod") {
            shapes.Rod(Need<std::vector<glm::vec3>>(node, "points"), Get(node, "thickness", 0.1f));
        } else if (kind == "ridge") {
            shapes.Ridge(radius, Get(node, "foot", 0.0f), Need<std::vector<float>>(node, "heights"),
                         SecondColor(node));
        } else if (kind == "quad" || kind == "triangle") {
            AddFlat(node, kind == "quad" ? 4 : 3);
        } else {
            m_file.Fail(node,
                        "<" + std::string(kind) +
                            "> is no shape: box, prism, lathe, ball, ring, disc, rod, land, ridge, quad, "
                            "triangle, group, repeat or include");
        }
    }

    Color SecondColor(pugi::xml_node node) { return ColorOf(node, node.attribute("second").value()); }

    void AddFlat(pugi::xml_node node, std::size_t corners) {
        std::array<glm::vec3, 4> points;
        if (!ParseFloats(node.attribute("points").value(), {&points[0].x, 3 * corners})) {
            m_file.Fail(node, "points are " + std::to_string(3 * corners) + " numbers");
        }
        if (corners == 4)
            m_building.Shapes.Quad(points[0], points[1], points[2], points[3]);
        else
            m_building.Shapes.Triangle(points[0], points[1], points[2]);
    }

    // --- Lands, and what stands on them ---

    void AddLand(pugi::xml_node node, const glm::mat4& place) {
        const HeightField land({.Section = Need<std::vector<glm::vec3>>(node, "section"),
                                .From = Get(node, "from", 0.0f),
                                .To = Need<float>(node, "to"),
                                .Rows = Get(node, "rows", 1),
                                .Hills = Get(node, "hills", std::vector<glm::vec4>())});
        land.AddTo(m_building.Shapes, SecondColor(node));
        for (const pugi::xml_node child : node.children()) {
            if (child.type() != pugi::node_element) continue;
            if (std::string_view(child.name()) == "scatter") {
                Scatter(child, land, place);
                continue;
            }
            const glm::vec3 at = Get(child, "at", glm::vec3(0));
            ReadElement(child, glm::translate(place, {0, land.HeightAt(at.x, at.z), 0}));
        }
    }

    void Scatter(pugi::xml_node node, const HeightField& land, const glm::mat4& place) {
        const auto models = Need<std::vector<std::string>>(node, "models");
        const auto from = Need<glm::vec2>(node, "from"), to = Need<glm::vec2>(node, "to");
        const auto size = Get(node, "size", glm::vec2(0.8f, 1.3f));
        const int count = Get(node, "count", 1);
        for (int i = 0; i < count; ++i) {
            // Steps that fill an area evenly without a pattern.
            const auto step = [i](double length) {
                return static_cast<float>(std::fmod((i + 1) * length, 1));
            };
            const glm::vec2 at = glm::mix(from, to, glm::vec2(step(0.7548776662), step(0.5698402910)));
            const glm::mat4 turned =
                glm::rotate(glm::translate(place, {at.x, land.HeightAt(at.x, at.y), at.y}),
                            glm::radians(137.5f * static_cast<float>(i)), {0, 1, 0});
            const float scale = glm::mix(size.x, size.y, step(0.6180339887));
            Include(node, models[static_cast<std::size_t>(i) % models.size()],
                    glm::scale(turned, glm::vec3(scale)));
        }
    }

    // --- Other files ---

    void Include(pugi::xml_node node, const std::string& path, const glm::mat4& place) {
        std::unique_ptr<DataFile>& file = m_building.Included[path];
        if (!file) {
            const std::optional<std::filesystem::path> found = Resources::FindFile(path);
            if (!found) m_file.Fail(node, "there is no model \"" + path + "\"");
            file = std::make_unique<DataFile>(*found);
        }
        Colors colors;
        for (const pugi::xml_attribute attribute : node.attributes()) {
            static constexpr std::array<std::string_view, 9> own{"model", "at", "rotation", "scale", "models",
                                                                 "from",  "to", "size",     "count"};
            if (std::ranges::find(own, attribute.name()) != own.end()) continue;
            colors.emplace(attribute.name(), ColorOf(node, attribute.value()));
        }
        constexpr int deepest = 32;
        if (++m_building.Depth > deepest) m_file.Fail(node, "the model \"" + path + "\" includes itself");
        ModelReader(*file, m_building, std::move(colors)).Read(place);
        --m_building.Depth;
    }

    Building& m_building;
    Colors m_colors;
};

std::shared_ptr<Asset> Model::LoadFile(const std::filesystem::path& file) {
    return ModelReader::Load(file, nullptr);
}

std::shared_ptr<Model> Model::WithPalette(const Palette& palette) const {
    return ModelReader::Load(*Resources::FindFile(Name()), &palette);
}

} // namespace platform
