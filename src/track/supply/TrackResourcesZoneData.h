#pragma once

#include "platform/sound/SoundClip.h"
#include "track/segments/TrackObstacle.h"

namespace Zephrun {

class SkyboxController;
class ZoneLighting;

// A zone's sky, lighting, music and bend. It is on the root object of the zone's NAME_data file, whose
// children are the obstacles and the objects referenced here.
class TrackResourcesZoneData : public Component {
    REFLECTED
public:
    Ref<SkyboxController> m_skyboxController;
    Ref<ZoneLighting> m_zoneLighting;
    std::shared_ptr<SoundClip> m_normalClip;
    Ref<Object> m_bendAnimation; // null selects the default animation
};

} // namespace Zephrun
