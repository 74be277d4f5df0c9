#pragma once

#include "platform/sound/SoundClip.h"
#include "track/segments/TrackObstacle.h"

namespace Zephrun {

class SkyboxController;
class ZoneLighting;

// The root of a zone's file, above its obstacles and the templates that this names.
class TrackResourcesZoneData : public Component {
    REFLECTED
public:
    Ref<SkyboxController> m_skyboxController;
    Ref<ZoneLighting> m_zoneLighting;
    std::shared_ptr<SoundClip> m_normalClip;
    Ref<Object> m_bendAnimation; // none: the default one
};

} // namespace Zephrun
