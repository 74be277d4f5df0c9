#include "tests/SwapTest.h"

#include "content/abilities/DashAttackController.h"
#include "content/placeables/Enemy.h"
#include "content/scoring/Dashing.h"
#include "core/events/PQEventDispatch.h"
#include "platform/data/Resources.h"
#include "track/supply/TrackResourcesManager.h"

namespace {

using namespace Zephrun;

class SwappedAbilities : public SwapTest {
protected:
    // Whether the move kills a crab in the next lane.
    bool KillsCrab(const BusEvent<>& move) {
        const Object* source = Resources::LoadObject("templates/track/crab");
        Enemy& crab = *Enemy::Spawn(*source->Get<Enemy>(), *TrackResourcesManager::ObjectPools(),
                                    Runner().CurrentSegment()->Owner());
        crab.Owner().SetPosition(Runner().Owner().PointToWorld({TrackPiece::Width, 0, 10}));
        PQEventDispatch::GenerateEvent(move);
        RunFor(0.3);
        const bool isKilled = !crab.Owner().IsActive();
        crab.Get<TrackPlaceable>()->Despawn();
        return isKilled;
    }
};

TEST_F(SwappedAbilities, OnlyTheMemberWhoRunsHasAnAbility) {
    StartWithTeam(Crocan, Brakka, Fenlo);
    EXPECT_TRUE(KillsCrab(EventNames::OnGroundSlam));
    EXPECT_FALSE(KillsCrab(EventNames::OnEnterRoll));

    SwapTo(0);
    LeaveTunnel();
    EXPECT_FALSE(KillsCrab(EventNames::OnGroundSlam));
    EXPECT_TRUE(KillsCrab(EventNames::OnEnterRoll));

    SwapTo(2);
    LeaveTunnel();
    Movement().TriggerDeathState(true);
    RunUntil([] { return GetStat(Stat::FreeCharacterAbilityRevive_Run) == 1; }, 3);
}

TEST_F(SwappedAbilities, TheDashAttackEndsWithADashThatAnotherRunnerFinishes) {
    StartWithTeam(Fenlo, Velko, None);
    RunUntil([] { return Runner().CurrentTrack()->GetNextSegment(Runner().CurrentSegment())->IsFork(); });
    Dashing::Instance()->RequestInstantDash();
    SwapTo(0);
    LeaveTunnel();
    ASSERT_TRUE(DashAttackController::IsActiveForCharacter(0));
    Dashing::Instance()->DepleteDashMeter();
    RunUntil([] { return !Dashing::IsDashing(); });
    EXPECT_FALSE(DashAttackController::IsActiveForCharacter(0));
}

} // namespace
