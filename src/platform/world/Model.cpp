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

// The state that a model's reader shares with the readers of its includes.
struct ModelBuildState {
    const Palette* Colors = nullptr;
    MeshBuilder Shapes;
    int Depth = 0;                                                          // nesting depth of includes
    Color Paint;                                                            // the current colour
    std::map<std::string, std::unique_ptr<DataFile>, std::less<>> Included; // each is parsed only once
};

int s_buildCount = 0;

} // namespace

// Adds the shapes of one file and of its includes to a mesh.
class ModelReader : private FieldReader {
public:
    using Colors = std::map<std::string, Color, std::less<>>;

    ModelReader(const DataFile& file, ModelBuildState& state, Colors overrides)
        : FieldReader(file), m_state(state), m_colors(std::move(overrides)) {}

    void Read(const glm::mat4& transform) {
        const Palette* palette = m_state.Colors;
        for (const pugi::xml_attribute attribute : m_file.Root().attributes()) {
            const Color* fromPalette = palette ? palette->Find(attribute.name()) : nullptr;
            m_colors.emplace(attribute.name(),
                             fromPalette ? *fromPalette : ReadValue<Color>(m_file.Root(), attribute.value()));
        }
        ReadChildren(m_file.Root(), transform);
    }

private:
    template <class T>
    T Get(pugi::xml_node node, const char* name, const T& fallback) {
        const pugi::xml_attribute attribute = node.attribute(name);
        return attribute ? ReadValue<T>(node, attribute.value()) : fallback;
    }

    template <class T>
    T Require(pugi::xml_node node, const char* name) {
        const pugi::xml_attribute attribute = node.attribute(name);
        if (!attribute) m_file.Fail(node, "\"" + std::string(name) + "\" is missing");
        return ReadValue<T>(node, attribute.value());
    }

    glm::mat4 TransformOf(pugi::xml_node node) {
        const glm::mat4 rotated = glm::translate(glm::mat4(1), Get(node, "at", glm::vec3(0))) *
                                  glm::mat4_cast(Get(node, "rotation", glm::quat(1, 0, 0, 0)));
        return glm::scale(rotated, Get(node, "scale", glm::vec3(1)));
    }

    Color ColorOf(pugi::xml_node node, std::string_view text) {
        const auto named = m_colors.find(text);
        return named != m_colors.end() ? named->second : ReadValue<Color>(node, text);
    }

    void ReadChildren(pugi::xml_node node, const glm::mat4& transform) {
        for (const pugi::xml_node child : node.children()) {
            if (child.type() == pugi::node_element) ReadElement(child, transform);
        }
    }

    void ReadElement(pugi::xml_node node, const glm::mat4& parent) {
        const std::string_view kind = node.name();
        const glm::mat4 local = TransformOf(node);
        if (kind == "group") return ReadChildren(node, parent * local);
        if (kind == "include") return Include(node, node.attribute("model").value(), parent * local);
        if (kind == "repeat") {
            glm::mat4 transform = parent;
            for (int i = Get(node, "count", 1); i > 0; --i, transform = transform * local)
                ReadChildren(node, transform);
            return;
        }
        if (const pugi::xml_attribute color = node.attribute("color")) {
            m_state.Paint = ColorOf(node, color.value());
            m_state.Shapes.SetColor(m_state.Paint);
        }
        if (m_state.Paint.A <= 0) return;
        m_state.Shapes.SetTransform(parent * local);
        if (kind == "land") return AddLand(node, parent * local);
        AddShape(node, kind);
    }

    void AddShape(pugi::xml_node node, std::string_view kind) {
        MeshBuilder& shapes = m_state.Shapes;
        const int sides = Get(node, "sides", 8);
        const float radius = Get(node, "radius", 0.5f);
        if (kind == "box") {
            shapes.Box(Get(node, "size", glm::vec3(1)));
        } else if (kind == "prism") {
            const float lower = Get(node, "lower", 0.5f);
            shapes.Prism(sides, lower, Get(node, "upper", lower), Get(node, "height", 1.0f));
        } else if (kind == "lathe") {
            shapes.Lathe(sides, Require<std::vector<glm::vec2>>(node, "profile"), Get(node, "round", false));
        } else if (kind == "ball") {
            shapes.Ball(radius, sides);
        } else if (kind == "ring") {
            shapes.Ring(radius, Get(node, "thickness", 0.1f), sides);
        } else if (kind == "disc") {
            shapes.Disc(sides, radius, SecondColor(node));
        } else if (kind == "rod") {
            shapes.Rod(Require<std::vector<glm::vec3>>(node, "points"), Get(node, "thickness", 0.1f));
        } else if (kind == "ridge") {
            shapes.Ridge(radius, Get(node, "foot", 0.0f), Require<std::vector<float>>(node, "heights"),
                         SecondColor(node));
        } else if (kind == "quad" || kind == "triangle") {
            AddFlat(node, kind == "quad" ? 4 : 3);
        } else {
            m_file.Fail(
                node,
                "<" + std::string(kind) +
                    "> is not a shape; use box, prism, lathe, ball, ring, disc, rod, land, ridge, quad, "
                    "triangle, group, repeat or include");
        }
    }

    Color SecondColor(pugi::xml_node node) {
        const pugi::xml_attribute second = node.attribute("second");
        return second ? ColorOf(node, second.value()) : m_state.Paint;
    }

    void AddFlat(pugi::xml_node node, std::size_t corners) {
        std::array<glm::vec3, 4> points;
        if (!ParseFloats(node.attribute("points").value(), {&points[0].x, 3 * corners})) {
            m_file.Fail(node, "\"points\" needs " + std::to_string(3 * corners) + " numbers");
        }
        if (corners == 4)
            m_state.Shapes.Quad(points[0], points[1], points[2], points[3]);
        else
            m_state.Shapes.Triangle(points[0], points[1], points[2]);
    }

    // --- Height fields and the models on them ---

    void AddLand(pugi::xml_node node, const glm::mat4& transform) {
        const HeightField land({.Section = Require<std::vector<glm::vec3>>(node, "section"),
                                .From = Get(node, "from", 0.0f),
                                .To = Require<float>(node, "to"),
                                .Rows = Get(node, "rows", 1),
                                .Hills = Get(node, "hills", std::vector<glm::vec4>())});
        land.AddTo(m_state.Shapes, SecondColor(node));
        for (const pugi::xml_node child : node.children()) {
            if (child.type() != pugi::node_element) continue;
            if (std::string_view(child.name()) == "scatter") {
                Scatter(child, land, transform);
                continue;
            }
            const glm::vec3 at = Get(child, "at", glm::vec3(0));
            ReadElement(child, glm::translate(transform, {0, land.HeightAt(at.x, at.z), 0}));
        }
    }

    void Scatter(pugi::xml_node node, const HeightField& land, const glm::mat4& transform) {
        const auto models = Require<std::vector<std::string>>(node, "models");
        const auto from = Require<glm::vec2>(node, "from"), to = Require<glm::vec2>(node, "to");
        const auto size = Get(node, "size", glm::vec2(0.8f, 1.3f));
        const int count = Get(node, "count", 1);
        for (int i = 0; i < count; ++i) {
            // A low-discrepancy sequence: it covers the area evenly without a visible pattern.
            const auto step = [i](double length) {
                return static_cast<float>(std::fmod((i + 1) * length, 1));
            };
            const glm::vec2 at = glm::mix(from, to, glm::vec2(step(0.7548776662), step(0.5698402910)));
            const glm::mat4 rotated =
                glm::rotate(glm::translate(transform, {at.x, land.HeightAt(at.x, at.y), at.y}),
                            glm::radians(137.5f * static_cast<float>(i)), {0, 1, 0});
            const float scale = glm::mix(size.x, size.y, step(0.6180339887));
            Include(node, models[static_cast<std::size_t>(i) % models.size()],
                    glm::scale(rotated, glm::vec3(scale)));
        }
    }

    // --- Includes ---

    void Include(pugi::xml_node node, const std::string& path, const glm::mat4& transform) {
        std::unique_ptr<DataFile>& file = m_state.Included[path];
        if (!file) {
            const std::optional<std::filesystem::path> found = Resources::FindFile(path);
            if (!found) m_file.Fail(node, "there is no model \"" + path + "\"");
            file = std::make_unique<DataFile>(*found);
        }
        Colors colors;
        for (const pugi::xml_attribute attribute : node.attributes()) {
            static constexpr std::array<std::string_view, 9> reserved{
                "model", "at", "rotation", "scale", "models", "from", "to", "size", "count"};
            if (std::ranges::find(reserved, attribute.name()) != reserved.end()) continue;
            colors.emplace(attribute.name(), ColorOf(node, attribute.value()));
        }
        constexpr int maxDepth = 32;
        if (++m_state.Depth > maxDepth) m_file.Fail(node, "the model \"" + path + "\" includes itself");
        ModelReader(*file, m_state, std::move(colors)).Read(transform);
        --m_state.Depth;
    }

    ModelBuildState& m_state;
    Colors m_colors;
};

std::shared_ptr<Asset> Model::LoadFile(const std::filesystem::path& file) {
    auto model = std::make_shared<Model>();
    model->m_file = file;
    return model;
}

std::shared_ptr<Mesh> Model::Build(const std::filesystem::path& file, const Palette* palette) {
    ++s_buildCount;
    const DataFile content(file);
    ModelBuildState state{.Colors = palette};
    ModelReader(content, state, {}).Read(glm::mat4(1));
    auto mesh = std::make_shared<Mesh>();
    state.Shapes.Build(*mesh);
    return mesh;
}

int Model::BuildCount() { return s_buildCount; }

Mesh& Model::Geometry() const {
    if (!m_mesh) m_mesh = Build(m_file);
    return *m_mesh;
}

} // namespace platform
