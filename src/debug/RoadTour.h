#pragma once

#include "core/Platform.h"
#include "platform/world/Camera.h"

namespace Zephrun {

class Character;
class TemplateSection;

// Shows a zone's road to whom works on it: a courier runs along and changes lanes now and then, seen as in a
// run. Start it with `zephrun --scene road_Zone1`, or as a picture with `--picture FILE --after SECONDS`;
// `road_all` goes through the zones in turn. Track data that breaks the rules ends the program.
// PENDING: EditorLoader. It replaces this class and the "road_" scenes.
class RoadTour : public Component {
    REFLECTED
public:
    // After the runner has moved.
    static constexpr int LateOrder = 50;

protected:
    void OnStart() override;
    void OnLate() override;

private:
    Routine Run();
    Routine ChangeLanes(Ref<Character> character);
    Routine ChangeZones(Ref<Character> character);

    static TemplateSection* FindSection(const std::string& name);

    std::string m_zone;        // none: all ordinary ones
    float m_secondsInZone = 0; // then a tunnel leads to the next; 0: it stays
    std::string m_section;     // to see it alone, again and again
    Ref<Object> m_runner;
    Ref<Camera> m_camera;
    glm::vec3 m_cameraPlace{0};  // from the runner
    float m_cameraFollow = 0.6f; // share of the way across the lanes
    float m_acrossVelocity = 0;
};

} // namespace Zephrun
