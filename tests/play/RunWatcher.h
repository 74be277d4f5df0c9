#pragma once

#include "runner/motion/MainTrackMovementController.h"

#include <map>

namespace Zephrun {

// Compares after every physics step and frame of a run what must always hold, whatever the player does:
// the body moves no further than its speed allows, the runner falls only where the road has a gap, and is in
// the picture and in no wall, the camera fits the runner's movement, the display agrees with the dash, no
// model is built, and the run neither stands still nor falls for ever.
//
//     const auto& watcher = Object::Make("watcher").Add<RunWatcher>();
//     Autopilot(*this).PlayFor(60);
//     EXPECT_EQ(watcher.Report(), "");
class RunWatcher : public Component {
    REFLECTED
public:
    // All faults so far, the most frequent kind first, each with its worst example.
    std::string Report() const;

protected:
    void OnCreate() override;
    void OnStart() override;

private:
    using State = MainTrackMovementController::State;
    // In units per second along the track's axes.
    struct SpeedLimits {
        float Forward = 0, Back = 0, Sideways = 0, Up = 0, Down = 0;
        void Include(const SpeedLimits& other);
    };
    struct Fault {
        int Count = 0;
        double LastTime = 0;
        float Worst = 0;
        std::string Example;
    };

    void Event_ResetToOrigin(const glm::mat4& resetTransform);
    Routine WatchSteps();
    Routine WatchFrames();

    void CheckStep();
    void CheckFrame();
    SpeedLimits FindLimits(const Character& runner) const;
    // Returns false if the movement is too long.
    bool CheckMovement(const char* what, const glm::vec3& movement, const SpeedLimits& limits, float seconds);
    void CheckGround(const Character& runner);
    void CheckPicture(const Character& runner);
    void CheckCamera(const Character& runner);
    void CheckDisplay();
    void CheckWalls(const Character& runner);
    std::string Situation() const;
    void Add(const std::string& kind, float excess, const std::string& details = {});

    std::map<std::string, Fault> m_faults;
    Ref<Character> m_runner; // null outside a run
    State m_state{};
    State m_previousState{}; // the one before m_state
    double m_lastPlaced = 0; // when the last intro or revive ended
    glm::vec3 m_position{0}; // of the body, after the last step
    int m_stepsOverGap = 0;  // on foot
    float m_secondsFalling = 0;
    SpeedLimits m_limits; // of the last step
    SpeedLimits m_tetherSpeed;

    glm::vec3 m_shownPosition{0}; // in the last frame
    bool m_hasJumped = false;     // in a step since the last frame
    bool m_isShowingJump = false;
    SpeedLimits m_lastAllowed;
    SpeedLimits m_frameLimits; // of the steps since the last frame
    int m_stepsInFrame = 0;
    int m_framesWithWrongCamera = 0;
    int m_framesWithWrongMeter = 0;
    Ref<Object> m_chargedMeter;
    Ref<Object> m_dashingMeter;
    Ref<Object> m_dashPrompt;
    int m_framesInWall = 0;
    float m_secondsStill = 0; // although nothing holds the run
    int m_modelCount = 0;
};

} // namespace Zephrun
