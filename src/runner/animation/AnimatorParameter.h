#pragma once

#include "platform/animation/Animator.h"

namespace Zephrun {

// The hashes of the parameters of a character's animators. Each constant has the name that the animator
// graphs use: `animation.SetBool(AnimatorParameter::Enable_Jump, true)`.
struct AnimatorParameter {
#define ANIMATOR_PARAMETER(name) static constexpr int32_t name = platform::Animator::Hash(#name)
    ANIMATOR_PARAMETER(On_Reset);
    ANIMATOR_PARAMETER(Enable_Jump);
    ANIMATOR_PARAMETER(Speed_Value);
    ANIMATOR_PARAMETER(Enable_Roll);
    ANIMATOR_PARAMETER(On_Roll);
    ANIMATOR_PARAMETER(On_Roll_PFX);
    ANIMATOR_PARAMETER(On_RollStart_PFX);
    ANIMATOR_PARAMETER(Direction_Value);
    ANIMATOR_PARAMETER(On_Land);
    ANIMATOR_PARAMETER(On_Slam);
    ANIMATOR_PARAMETER(On_SlamEnd);
    ANIMATOR_PARAMETER(On_Death_Rebound);
    ANIMATOR_PARAMETER(On_Death);
    ANIMATOR_PARAMETER(On_Death_Trip);
    ANIMATOR_PARAMETER(On_Revive);
    ANIMATOR_PARAMETER(Enable_Grind);
    ANIMATOR_PARAMETER(On_Celebrate);
    ANIMATOR_PARAMETER(Falling_Value);
    ANIMATOR_PARAMETER(On_GoingToRails);
    ANIMATOR_PARAMETER(On_Rail_Hop);
    ANIMATOR_PARAMETER(On_Dash_Kill);
    ANIMATOR_PARAMETER(Rewind);
    ANIMATOR_PARAMETER(Enable_Rail_Jump);
    ANIMATOR_PARAMETER(On_Stumble);
    ANIMATOR_PARAMETER(Spring_Jump_Value);
    ANIMATOR_PARAMETER(Enable_Spring_To_Ground);
    ANIMATOR_PARAMETER(On_Run_Into_Gap);
    ANIMATOR_PARAMETER(On_Intro);
    ANIMATOR_PARAMETER(On_Intro_Short);
    ANIMATOR_PARAMETER(On_EnterDashing);
    ANIMATOR_PARAMETER(On_ExitDashing);
    ANIMATOR_PARAMETER(Enable_Dashing);
    ANIMATOR_PARAMETER(Enable_DashingEnding);
    ANIMATOR_PARAMETER(On_Protected_Combo);
    ANIMATOR_PARAMETER(Enable_Transition_Run);
    ANIMATOR_PARAMETER(On_Kill_Rollgrub);
    ANIMATOR_PARAMETER(On_Kill_Crab);
    ANIMATOR_PARAMETER(On_Kill_Bee);
    ANIMATOR_PARAMETER(On_Kill_BeeAttack);
    ANIMATOR_PARAMETER(On_Kill_Mine);
    ANIMATOR_PARAMETER(On_Enable_Grapplex);
    ANIMATOR_PARAMETER(On_Disable_Grapplex);
    ANIMATOR_PARAMETER(Grapplex_Direction_Value);
    ANIMATOR_PARAMETER(On_Ring_Collect);
    ANIMATOR_PARAMETER(On_Orb_Collect);
    ANIMATOR_PARAMETER(On_Magnet_Collect);
    ANIMATOR_PARAMETER(On_Magnet_Expire);
    ANIMATOR_PARAMETER(On_Shield_Collect);
    ANIMATOR_PARAMETER(On_Shield_Expire);
    ANIMATOR_PARAMETER(On_Smash_Collect);
    ANIMATOR_PARAMETER(On_Smash_Expire);
    ANIMATOR_PARAMETER(On_ScoreDoubler_Collect);
    ANIMATOR_PARAMETER(On_ScoreDoubler_Expire);
    ANIMATOR_PARAMETER(On_Large_Rings_Collect);
    ANIMATOR_PARAMETER(On_Small_Rings_Collect);
    ANIMATOR_PARAMETER(On_KRR_Collect);
    ANIMATOR_PARAMETER(On_Hooped);
    ANIMATOR_PARAMETER(On_Fenlo_Ability);
    ANIMATOR_PARAMETER(On_Force_Fenlo_Revive);
    ANIMATOR_PARAMETER(On_Bonus_Ability_1_Unlocked);
    ANIMATOR_PARAMETER(On_Bonus_Ability_2_Unlocked);
    ANIMATOR_PARAMETER(Upgradable_Ability_Level);
    ANIMATOR_PARAMETER(On_Bank_Rings);
    ANIMATOR_PARAMETER(Amount_Bank_Rings);
    ANIMATOR_PARAMETER(On_PassedRollgrub);
    ANIMATOR_PARAMETER(On_EnterTunnel);
    ANIMATOR_PARAMETER(On_ExitTunnel);
    ANIMATOR_PARAMETER(On_Join_Team);
    ANIMATOR_PARAMETER(On_Take_Over);
    ANIMATOR_PARAMETER(EnableTrack);
    ANIMATOR_PARAMETER(EnableRails);
    ANIMATOR_PARAMETER(EnableBeam);
    ANIMATOR_PARAMETER(On_Lane_Left);
    ANIMATOR_PARAMETER(On_Lane_Right);
    ANIMATOR_PARAMETER(On_Dashpad);
    ANIMATOR_PARAMETER(On_Near_Miss);
    ANIMATOR_PARAMETER(On_Obstacle_Smashed);
    ANIMATOR_PARAMETER(On_Rings_Lost);
#undef ANIMATOR_PARAMETER
};

} // namespace Zephrun
