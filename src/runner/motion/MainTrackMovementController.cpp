#include "runner/motion/MainTrackMovementController.h"

#include "runner/character/Character.h"
#include "track/builder/TracksManager.h"

namespace Zephrun {

void MainTrackMovementController::Reset(Character& character, SpeedDescriptor* speedDescriptor) {
    // PENDING: MainTrackMovementController. The lane-change curves must come from the parameters.
    m_trackRunner.emplace(*TracksManager::Instance()->GetTrack(Track::Type::Main), TrackPiece::Lane::Any,
                          character.CurrentPosition(), speedDescriptor, Curve::Line(0, 0, 0.2f, 1),
                          Curve::Line(0, 0, 0.3f, 1));
    m_enabled = true;
}

void MainTrackMovementController::Update(Character& character) {
    if (!m_enabled) return;
    // PENDING: MainTrackMovementController. Must run the current state and apply its speed multiplier.
    m_trackRunner->Update();
    character.Owner().SetPose(m_trackRunner->Position(), m_trackRunner->Orientation());
}

void MainTrackMovementController::ResetToOrigin(const Character& character) {
    if (m_trackRunner) m_trackRunner->RecalculatePosition(character.CurrentPosition());
}

} // namespace Zephrun
