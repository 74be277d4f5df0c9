#pragma once

#include "platform/drawing/Mesh.h"
#include "platform/interface/Text.h"
#include "platform/world/Camera.h"
#include "platform/world/SkySettings.h"

// The components of the scene "sample_world".
namespace platform {

// Sets the sky, the fog and the world bend.
class SampleWeather : public Component {
    REFLECTED
protected:
    void OnCreate() override;

private:
    std::shared_ptr<SkySettings> m_sky;
    glm::vec4 m_bend{0};
    glm::vec4 m_fog{0};
    Color m_fogColor;
};

// Streaks of rings, each in a random lane. All rings are one mesh that faces the camera.
class SampleRings : public Component {
    REFLECTED
public:
    static constexpr int Count = 400;
    static constexpr int RingsPerStreak = 10;

    // In world space. Ring 0 is the nearest.
    glm::vec3 Center(int ring) const;

protected:
    void OnCreate() override;
    void OnLate() override;

private:
    std::shared_ptr<Picture> m_picture;
    Ref<Camera> m_camera;
    std::vector<int> m_lanes;
    std::vector<glm::vec3> m_corners;
    Mesh m_mesh;
    Material m_gold;
};

// Moves forward and shows the distance. A swipe changes the lane.
class SampleRun : public Component {
    REFLECTED
public:
    void Pause();
    void Resume();

protected:
    void OnFrame() override;

private:
    Ref<Object> m_runner;
    Ref<Text> m_score, m_distance, m_message;
};

} // namespace platform
