/*
 * Registers the obstacle density and its names with the reflection system.
 */
#include "track/segments/ObstacleCollision.h"

DESCRIBE_ENUM(Zephrun::ObstacleCollision::Density, Soft, Hard)

namespace Zephrun {

DESCRIBE(ObstacleCollision, Component, m_collisionType)

} // namespace Zephrun
