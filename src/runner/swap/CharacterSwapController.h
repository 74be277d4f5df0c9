#pragma once

#include "core/geometry/LightweightTransform.h"
#include "core/motion/CurveRunner.h"
#include "core/motion/StateMachine.h"

namespace Zephrun {

class CharacterBase;

// The tuning of a team member's movement during the team swap.
struct CharacterSwapControllerParameters {
    REFLECTED_RECORD
    float m_fallBackDistance = 20; // how far behind its place a member starts to arrive and ends leaving
    // Both blend from 0 to 1 over time.
    Curve m_leavingCurve;
    Curve m_arrivingCurve;
    glm::vec3 m_swapOffsetFromCenterLane{0}; // the right member's place; the left one's is mirrored
    float m_characterSwapTime = 2;
};

// Replaces the default swap parameters of the character in whose tree it is.
class CharacterSwapControllerParametersOverride : public Component {
    REFLECTED
public:
    CharacterSwapControllerParameters m_characterSwapParameters;
};

// Moves a team member beside the running character during the team swap. A request takes effect in the next
// physics step in which the member is awake.
class CharacterSwapController : public Component {
    REFLECTED
public:
    enum class State {
        Idle = 0,
        Prepare = 1,
        Running = 2,
        Following = 3,
        Leaving = 4,
        Arriving = 5,
        OffScreen = 6,
        SmoothIntoInactive = 7
    };

    // After the characters, so that a member is placed beside the runner's position of this step.
    static constexpr int FrameOrder = 1;

    void StartSwap();
    void Deactivate() { m_stateMachine->SetState(State::Idle); }
    void Activate() { m_stateMachine->SetState(State::Running); }
    void StartArriving() { m_stateMachine->SetState(State::Arriving); }
    void StartLeaving() { m_stateMachine->SetState(State::Leaving); }
    // Whether the member has taken its place in the line.
    bool hasFinishedSwapping() const;

protected:
    void OnCreate() override;
    void OnDestroy() override;
    void OnStep() override;

private:
    void Event_StartRunning() { Deactivate(); }

    void Enter_Prepare();
    void Enter_Running();
    void Enter_Arriving();
    void Update_Arriving();
    void Enter_Following();
    void Update_Following();
    void Enter_Leaving() { m_leavingPattern.Reset(); }
    void Update_Leaving();
    void Enter_OffScreen();
    void Enter_SmoothIntoInactive() { m_timer = 0; }
    void Update_SmoothIntoInactive();

    bool IsRunningCharacter() const;
    glm::vec3 SidePosition() const;
    glm::vec3 BackPosition() const;
    void DisableControllers();
    void Move(const glm::vec3& position, const glm::quat& rotation);

    std::optional<StateMachine<State>> m_stateMachine;
    float m_timer = 0;
    CurveRunner m_leavingPattern;
    CurveRunner m_arrivingPattern;
    const CharacterSwapControllerParameters* m_parameters = nullptr;
    Ref<CharacterBase> m_character;
};

} // namespace Zephrun
