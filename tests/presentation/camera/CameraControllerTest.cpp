#include "presentation/camera/CameraController.h"

#include "core/events/PQEventDispatch.h"
#include "platform/data/SceneReader.h"
#include "platform/files/Files.h"
#include "platform/maths/Rotations.h"
#include "presentation/camera/CameraProxy.h"
#include "presentation/camera/CameraWobble.h"
#include "presentation/camera/transitions/CameraTransition.h"
#include "shell/EventNames.h"
#include "tests/TestFolder.h"
#include "tests/platform/EngineTest.h"

#include <glm/gtx/transform.hpp>

namespace Zephrun {
namespace {

// The camera starts on the proxy "a" at the origin. The proxy "b" is 10 to the right and looks to the right.
class CameraControllerTest : public EngineTest {
protected:
    static constexpr std::string_view OneSecond =
        R"(m_movementSmoothing="0 0, 1 1" m_movementTime="1" m_rotationSmoothing="0 0, 1 1" m_rotationTime="1"
           m_fovSmoothing="0 0, 1 1" m_fovTime="2")";

    void Load(const std::string& componentsOfB = "") {
        const TestFolder folder;
        Files::WriteWhole(folder / "rig.xml", R"(<object name="rig">
          <object name="controller"><CameraController m_mainCamera="camera" m_proxy="a"/>
            <object name="wobble"><CameraWobble m_wobbleFrequency="1 0" m_wobbleAmplitude="0.1 0" m_smoothTime="0.5"/>
              <object name="camera"><Camera/></object>
            </object>
          </object>
          <object name="pivot" position="5 0 5"/>
          <object name="a"><CameraProxy m_fieldOfView="40"/></object>
          <object name="b" position="10 0 0" rotation="0 90 0"><CameraProxy m_fieldOfView="80"/>)" +
                                                  componentsOfB + "</object></object>");
        m_rig = &SceneReader::ReadObject(folder / "rig.xml", m_engine.TemplateScene()).Copy();
        RunFrames(1);
    }
    void SwitchWithSimpleTransition(const std::string& moreData = "") {
        Load("<SimpleCameraTransition><m_transitionData " + std::string(OneSecond) + " " + moreData +
             "/></SimpleCameraTransition>");
        SwitchToB();
    }
    void SwitchToB() { Controller().setProxy(B().Get<CameraProxy>(), B().Get<CameraTransition>()); }

    static CameraController& Controller() { return *CameraController::Instance(); }
    static Camera& Main() { return *Controller().MainCamera(); }
    Object& B() const { return *m_rig->FindChild("b"); }
    static float DistanceTo(const glm::vec3& point) {
        return glm::distance(Main().Owner().Position(), point);
    }
    static float Yaw() { return ToEuler(Main().Owner().Rotation()).y; }

    Ref<Object> m_rig;
};

TEST_F(CameraControllerTest, FollowsItsProxyWhileDisabled) {
    Load();
    SwitchToB();
    RunFrames(1);
    EXPECT_FALSE(Main().IsEnabled());
    EXPECT_LT(DistanceTo({10, 0, 0}), 1e-4f);
    EXPECT_EQ(Main().fieldOfView, 80);
    EXPECT_TRUE(Controller().isCameraTransitioning()) << "without a transition";
    CameraController::SetCameraEnabled(true);
    RunFrames(1);
    EXPECT_TRUE(Main().IsEnabled());
}

TEST_F(CameraControllerTest, BlendsThePoseTowardsTheSecondaryProxyByAClampedWeight) {
    Load();
    for (const auto& [weight, part] : {std::pair(-1.0f, 0.0f), {0.5f, 0.5f}, {3.0f, 1.0f}}) {
        Controller().setSecondaryProxy(B().Get<CameraProxy>(), weight);
        RunFrames(1);
        EXPECT_LT(DistanceTo({10 * part, 0, 0}), 1e-4f) << weight;
        EXPECT_NEAR(Yaw(), 90 * part, 0.01f) << weight;
        EXPECT_EQ(Main().fieldOfView, 40);
    }
    Controller().setProxy(Controller().MainProxy(), nullptr);
    RunFrames(1);
    EXPECT_LT(DistanceTo({0, 0, 0}), 1e-4f);
}

TEST_F(CameraControllerTest, ATransitionDecaysItsOffsetWhileTheProxyMoves) {
    SwitchWithSimpleTransition();
    B().SetPosition({10, 0, 100});
    RunFrames(30);
    EXPECT_LT(DistanceTo({5, 0, 100}), 0.001f);
    EXPECT_NEAR(Yaw(), 45, 0.01f);
    EXPECT_NEAR(Main().fieldOfView, 50, 0.01f);
    RunFrames(60);
    EXPECT_LT(DistanceTo({10, 0, 100}), 0.001f);
    EXPECT_TRUE(Controller().isCameraTransitioning()) << "the field of view takes longer";
    RunFrames(32);
    EXPECT_FALSE(Controller().isCameraTransitioning());
}

TEST_F(CameraControllerTest, ATransitionSwingsAroundItsPivot) {
    SwitchWithSimpleTransition(R"(m_rotationPivot="pivot")");
    RunFrames(30);
    EXPECT_LT(DistanceTo({5, 0, 5 - std::sqrt(50.0f)}), 0.001f);
}

TEST_F(CameraControllerTest, ATransitionContinuesThroughARebasing) {
    SwitchWithSimpleTransition();
    RunFrames(15);
    const glm::mat4 reset = glm::translate(glm::vec3(0, 0, -500)) * glm::mat4_cast(FromEuler({0, 90, 0}));
    LightweightTransform(reset * B().ToWorld()).ApplyTo(B());
    PQEventDispatch::GenerateEvent(EventNames::ResetToOrigin, reset);
    EXPECT_LT(DistanceTo(reset * glm::vec4(2.5f, 0, 0, 1)), 0.001f);
    RunFrames(15);
    EXPECT_LT(DistanceTo(reset * glm::vec4(5, 0, 0, 1)), 0.001f);
}

TEST_F(CameraControllerTest, AShakeTransitionShakesOnlyWhileItMoves) {
    Load("<ShakeCameraTransition><m_transitionData " + std::string(OneSecond) + R"(/>
          <m_shakeData m_shakeCurve="0 0.5" m_amplitude="0 2" m_frequency="0 1.25"/></ShakeCameraTransition>)");
    SwitchToB();
    RunFrames(12);
    EXPECT_LT(DistanceTo({2, 1, 0}), 0.001f);
    RunFrames(50);
    EXPECT_LT(DistanceTo({10, 0, 0}), 0.001f);
}

TEST_F(CameraControllerTest, DrawDistancesApplyOnlyOnTheirDevices) {
    Load(
        R"(<Camera clear="Depth"/><CameraDrawDistanceConfiguration m_farClipPlane="300" m_drawDistances="10, 20"/>
            <CameraDrawDistanceConfiguration m_farClipPlane="50" m_supportedDevices="2"/>)");
    const Camera& camera = *B().Get<Camera>();
    EXPECT_EQ(camera.far, 300);
    EXPECT_EQ(camera.cullDistances, std::vector<float>({10, 20}));
    EXPECT_EQ(camera.clear, Camera::Clear::Sky) << "this engine has no sky model";
}

TEST_F(CameraControllerTest, AWobbleDiesDown) {
    CameraWobble::WobbleCamera(5); // there is no instance yet
    Load();
    CameraWobble::WobbleCamera(5);
    RunFrames(15);
    EXPECT_NEAR(Main().Owner().Position().x, 0.5f * 2 / std::exp(1.0f), 0.01f);
    RunFrames(300);
    EXPECT_EQ(Main().Owner().Position(), glm::vec3(0));
}

} // namespace
} // namespace Zephrun
