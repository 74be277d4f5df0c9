#pragma once

#include "core/motion/CurveRunner.h"
#include "core/motion/StateMachine.h"
#include "presentation/camera/CameraProxy.h"
#include "presentation/camera/CameraStates.h"

namespace Zephrun {

class CameraTransition;
class PlayerStateWriter;

// Chooses the proxy and the transition that the run camera uses in each situation of a run. It moves no
// camera itself. The static methods also work without an instance.
class CameraStateMachine : public Component {
    REFLECTED
public:
    using Transitions = CameraTransitions;
    using ProxyList = std::vector<Ref<CameraProxy>>;

    // Runs after the proxy movers, so that a transition starts from the poses of this frame.
    static constexpr int FrameOrder = 110;

    static CameraStateMachine* Instance() { return s_instance.Get(); }

    // --- Requests. They take effect in this component's next frame update, and the last one wins. ---

    // Ends any other shot. From then on, the state follows from what the runner does.
    static void FollowRunner();
    // The state lasts until the next request, with two exceptions: Following and FollowingOnHighRails change
    // with the runner's track, and SpringJumping ends in Following.
    static void SetState(CameraStates state);
    static void SetIntroCutsceneState(CameraProxy* proxy);

    // --- Queries ---

    // A pending request does not count.
    static bool IsInState(CameraStates state);
    // These return the first proxy that serves the running character, or null.
    CameraProxy* GetValidFollowCamera() const { return GetValidCameraFromList(m_followCameras); }
    CameraProxy* GetValidFollowUnderCamera() const {
        return GetValidCameraFromList(m_followUnderObstaclesCameras);
    }
    CameraProxy* GetValidHighRailsFollowCamera() const {
        return GetValidCameraFromList(m_highRailsFollowCameras);
    }
    static CameraProxy* GetValidCameraFromList(const ProxyList& proxies);

    // Returns the object's first transition that accepts the previous state, or null.
    CameraTransition* ExtractValidTransitionData(const Object& proxyObject) const;

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnFrame() override;

private:
    void Event_EndRunning(PlayerStateWriter& writer, const std::string& reason);
    void Event_ResetToOrigin(const glm::mat4& resetTransform);

    void Enter_Off();
    void Exit_Off();
    void Enter_IntroCutscene();
    void Enter_Following();
    void Update_Following();
    void Enter_FollowingOnHighRails();
    void Update_FollowingOnHighRails();
    void Enter_TeamSwapping();
    void Update_TeamSwapping();
    void Enter_GrapplexFollowing();
    void Enter_Dashing();
    void Enter_SpringJumping();
    void Update_SpringJumping();

    // The state that fits what the runner is doing.
    CameraStates StateForRunner() const;
    // Returns false and keeps the current proxy if `proxy` is null.
    bool SwitchTo(CameraProxy* proxy);
    void BlendTowardsRollUnderCamera();
    float DistanceToRollUnderObstacle();

    static inline Ref<CameraStateMachine> s_instance;

    // The lists are in order of preference.
    ProxyList m_followCameras;
    ProxyList m_highRailsFollowCameras;
    ProxyList m_followUnderObstaclesCameras;
    // Maps the distance to an obstacle to 1 minus the weight of the roll-under proxy. Its length is also the
    // range of the obstacle search. Optional.
    Curve m_followUnderLerpCurve;
    Ref<CameraProxy> m_teamSwapCamera;
    ProxyList m_dashCameras;
    Ref<CameraProxy> m_grapplexCamera;
    Ref<CameraProxy> m_springJumpCamera; // optional
    Curve m_springJumpCameraWeightCurve; // over the seconds since the jump began

    std::optional<StateMachine<CameraStates>> m_statemachine;
    bool m_followsRunner = false; // the last request was FollowRunner()
    bool m_eventTrggered = false;
    glm::vec3 m_closestRollUnderObstaclePosition{0}; // zero means none
    Ref<CameraProxy> m_externalProxy;
    CurveRunner m_springJumpCameraWeightPattern;
};

} // namespace Zephrun
