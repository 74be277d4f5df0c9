/*
 * Reads the lanes and the runner's state afresh at each call and stores nothing, so a layout sees
 * a swap the next time it reads.
 */
#include "screens/team/RunningTeamView.h"

#include "runner/character/Team.h"

namespace Zephrun {

DESCRIBE(RunningTeamView, Component, LeftMember, Runner, RightMember, RunnerPlace)

namespace {

CharacterDefines::Type MemberInLane(TrackPiece::Lane lane) {
    // Without a Team, a lane counts as empty, so a layout may ask at any time.
    return Team::NotNull() ? Team::Instance()->GetCharacterType(lane) : CharacterDefines::Type::None;
}

} // namespace

CharacterDefines::Type RunningTeamView::LeftMember() const { return MemberInLane(TrackPiece::Lane::Left); }
CharacterDefines::Type RunningTeamView::Runner() const { return MemberInLane(TrackPiece::Lane::Middle); }
CharacterDefines::Type RunningTeamView::RightMember() const { return MemberInLane(TrackPiece::Lane::Right); }

std::string RunningTeamView::RunnerPlace() const {
    const Character* runner = Team::RunningCharacter();
    // Without a runner the answer is "Ground".
    return runner && runner->isInAir() ? "Air" : "Ground";
}

} // namespace Zephrun
