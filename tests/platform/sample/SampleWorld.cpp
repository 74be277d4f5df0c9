#include "tests/platform/sample/SampleWorld.h"

#include "platform/input/Input.h"
#include "platform/objects/Engine.h"
#include "platform/objects/Random.h"
#include "platform/text/Format.h"
#include "platform/world/World.h"

namespace platform {

DESCRIBE(SampleWeather, Component, m_sky, m_bend, m_fog, m_fogColor)
DESCRIBE(SampleRings, Component, m_picture, m_camera)
DESCRIBE(SampleRun, Component, m_runner, m_score, m_distance, m_message, Pause, Resume)

namespace {

constexpr float laneWidth = 2;
constexpr float unitsPerSecond = 8;

} // namespace

void SampleWeather::OnCreate() {
    World::SetSky(std::make_shared<Material>(m_sky->MakeMaterial()));
    ShaderValues& globals = World::Globals();
    globals.Set(ShaderName("_Bend"), m_bend);
    globals.SetKeyword(ShaderName("TRACKBEND_ON"), true);
    globals.Set(ShaderName("_FogParameters"), m_fog);
    globals.Set(ShaderName("_FogColor"), m_fogColor);
}

glm::vec3 SampleRings::Center(int ring) const {
    return Owner().PointToWorld({laneWidth * m_lanes[ring / RingsPerStreak], 0, 2.5f * ring});
}

void SampleRings::OnCreate() {
    for (int streak = 0; streak < Count / RingsPerStreak; ++streak) m_lanes.push_back(Random::Range(-1, 2));
    std::vector<uint32_t> triangles;
    std::vector<glm::vec2> coordinates;
    for (uint32_t corner = 0; corner < Count * 4; corner += 4) {
        triangles.insert(triangles.end(), {corner, corner + 1, corner + 2, corner, corner + 2, corner + 3});
        coordinates.insert(coordinates.end(), {{0, 0}, {0, 1}, {1, 1}, {1, 0}});
    }
    m_mesh.SetBounds(Bounds::Infinite());
    m_mesh.SetTriangles(triangles);
    m_mesh.SetTextureCoordinates(coordinates);
    m_gold = {.Kind = Material::Shader::Unlit, .Texture = m_picture->MakeTexture(128), .IsTransparent = true};
}

void SampleRings::OnLate() {
    constexpr float radius = 0.45f;
    const glm::vec3 right = m_camera->Owner().Right() * radius, up = m_camera->Owner().Up() * radius;
    m_corners.clear();
    for (int ring = Count - 1; ring >= 0; --ring) { // back to front, for blending
        const glm::vec3 center = Center(ring);
        m_corners.insert(m_corners.end(), {center - right - up, center - right + up, center + right + up,
                                           center + right - up});
    }
    m_mesh.SetPositions(m_corners);
    World::DrawOnce({&m_mesh, &m_gold}, m_camera.Get());
}

void SampleRun::Pause() {
    Time::SetScale(0);
    m_message->text = "暂停于 " + Time::UtcNow().ToText("HH:mm");
}

void SampleRun::Resume() { Time::SetScale(1); }

void SampleRun::OnFrame() {
    for (const Touch& touch : Input::Touches()) {
        const float x = m_runner->LocalPosition().x + glm::sign(touch.Movement.x) * laneWidth;
        m_runner->SetLocalPosition({std::clamp(x, -laneWidth, laneWidth), 0, 0});
    }
    Owner().SetPosition(Owner().Position() + glm::vec3(0, 0, unitsPerSecond * Time::Delta()));
    const float distance = Owner().Position().z;
    m_score->text = Format("{0:n0}", std::lround(distance) * 2305);
    m_distance->text = Format("{0:n0} 米", distance);
}

} // namespace platform
