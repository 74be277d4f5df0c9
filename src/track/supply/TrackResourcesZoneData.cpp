#include "track/supply/TrackResourcesZoneData.h"

#include "presentation/world/SkyboxController.h"
#include "presentation/world/ZoneLighting.h"

namespace Zephrun {

DESCRIBE(TrackResourcesZoneData, Component, m_skyboxController, m_zoneLighting, m_normalClip, m_bendAnimation)

} // namespace Zephrun
