/*
 * Only sets a flag on the TrackMovable, which acts on it in a later step while the runner is in
 * range.
 */
#include "track/segments/TrackMovableAnimatorHelper.h"

#include "track/segments/TrackMovable.h"

namespace Zephrun {

DESCRIBE(TrackMovableAnimatorHelper, Component, StartMoving)

void TrackMovableAnimatorHelper::OnStart() { m_tMovable = Owner().GetInAncestors<TrackMovable>(); }

void TrackMovableAnimatorHelper::StartMoving() {
    if (m_tMovable) m_tMovable->SetHaveConfirmation(true);
}

} // namespace Zephrun
