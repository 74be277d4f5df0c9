#pragma once

#include "core/Platform.h"
#include "platform/interface/effects/MeshEffect.h"

namespace Zephrun {

// Replaces the colour of its graphic, alpha included, with a linear gradient. The outline of a text keeps its
// colour. Put it before a shadow, or it colours the shadow too.
class Gradient : public MeshEffect {
    REFLECTED
public:
    const Color& StartColour() const { return m_start; }
    void SetStartColour(const Color& color);
    const Color& EndColour() const { return m_end; }
    void SetEndColour(const Color& color);
    float Offset() const { return m_offset; }
    void SetOffset(float offset);
    float Scale() const { return m_scale; }
    void SetScale(float scale);
    const glm::vec2& Direction() const { return m_direction; }
    void SetDirection(const glm::vec2& direction);

    void ModifyMesh(std::vector<MeshVertex>& vertices) const override;

protected:
    void OnCreate() override;

private:
    Color m_start;
    Color m_end;
    glm::vec2 m_direction{0, 1}; // from the start colour to the end colour
    float m_offset = 0;          // above 0, more of the graphic has the end colour
    float m_scale = 1;           // the length of the gradient, relative to the graphic
};

} // namespace Zephrun
