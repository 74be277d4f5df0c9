/*
 * Registers the ground component and its two enum names for reflection.
 */
#include "track/splines/KnotTrackType.h"

DESCRIBE_ENUM(Zephrun::KnotTrackType::Type, Track, Gap)

namespace Zephrun {

DESCRIBE(KnotTrackType, Component, m_type)

} // namespace Zephrun
