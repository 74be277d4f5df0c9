#pragma once

#include "platform/drawing/Renderer.h"
#include "platform/drawing/fonts/TextLayout.h"
#include "platform/drawing/pictures/Picture.h"

namespace platform {

// A stretch of road through hills with all that the renderer can do, to be looked at and to be measured.
class SampleWorld {
public:
    SampleWorld();

    // Some seconds into the run.
    void Draw(Renderer& renderer, glm::ivec2 size, float seconds);
    // Draws until every picture stands in its final size.
    void Settle(Renderer& renderer, glm::ivec2 size, float seconds);

    size_t ItemCount() const { return m_items.size(); }

private:
    struct Thing {
        const Mesh* Shape;
        const Material* Look;
        glm::mat4 Place;
        Colour Tint;
    };

    void BuildMeshes();
    void PlaceRoad();
    void PlaceScenery();
    void PlaceRunner();
    void DrawRings(float seconds);
    void DrawPage(glm::ivec2 size);
    void Show(const std::shared_ptr<Picture>& picture, glm::vec2 corner, glm::vec2 size);
    void Write(TextLayout& layout, std::string_view text, const TextStyle& style, glm::vec2 corner,
               glm::vec2 size);

    Mesh m_tile, m_kerb, m_meadow, m_tree, m_lamp, m_box, m_mill, m_sails, m_hill, m_rings, m_runner,
        m_pinwheel;
    Mesh m_mountains;
    Material m_lit, m_gold, m_glow, m_backdrop, m_shadow, m_sky;
    Mesh m_disc;
    std::vector<Thing> m_things;
    std::vector<DrawItem> m_items;
    ShaderValues m_globals;
    View m_view;

    InterfaceList m_page;
    std::shared_ptr<Picture> m_panel, m_pill, m_pause, m_button;
    std::vector<InterfacePieces> m_pieces;
    size_t m_piecesUsed = 0;
    bool m_isSettled = true;
    float m_scale = 1; // pixels a unit
    TextLayout m_score, m_distance, m_combo, m_coins, m_call, m_message;
};

} // namespace platform
