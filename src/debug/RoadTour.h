#pragma once

#include "core/Platform.h"
#include "platform/world/Camera.h"

namespace Zephrun {

class Character;
class TemplateSection;

// A preview for working on a zone: a courier runs along its road and changes lanes at random, with the camera
// of a run. Start it with `zephrun --scene road_Zone1`; add `--picture FILE --after SECONDS` for a
// screenshot. The scene `road_all` visits every zone. The program quits if TrackDataCheck finds a fault.
// PENDING: EditorLoader. It replaces this class and the "road_" scenes.
class RoadTour : public Component {
    REFLECTED
public:
    // The camera follows after the runner has moved.
    static constexpr int LateOrder = 50;

protected:
    void OnStart() override;
    void OnLate() override;

private:
    Routine Run();
    Routine ChangeLanes(Ref<Character> character);
    Routine ChangeZones(Ref<Character> character);

    static TemplateSection* FindSection(const std::string& name);

    std::string m_zone;        // empty selects all normal zones
    float m_secondsInZone = 0; // until a tunnel leads to the next zone; 0 stays in the zone
    std::string m_section;     // if set, only this section is laid, repeatedly
    Ref<Object> m_runner;
    Ref<Camera> m_camera;
    glm::vec3 m_cameraOffset{0}; // relative to the runner
    float m_cameraFollow = 0.6f; // the fraction of the runner's sideways movement to follow
    float m_lateralVelocity = 0;
};

} // namespace Zephrun
