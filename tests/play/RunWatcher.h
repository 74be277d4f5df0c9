#pragma once

#include "runner/motion/MainTrackMovementController.h"

#include <map>

namespace Zephrun {

// Compares in every physics step and frame of a run what must always hold, whatever the player does:
//
// - The body moves no further than its speed allows.
// - The runner is in the picture.
// - The camera fits what the runner does.
// - The display agrees with the dash.
// - The runner stands in no wall.
//
//     auto& watcher = Object::Make("watcher").Add<RunWatcher>();
//     ...
//     EXPECT_EQ(watcher.Report(), "");
class RunWatcher : public Component {
    REFLECTED
public:
    // All faults so far, the most frequent kind first, with the time and the place of the first ones.
    std::string Report() const;

protected:
    void OnCreate() override;
    void OnStart() override;

private:
    using State = MainTrackMovementController::State;
    // In units per second, relative to the track.
    struct SpeedLimits {
        float Forward = 0, Back = 0, Sideways = 0, Up = 0, Down = 0;
        void Include(const SpeedLimits& other);
    };
    struct Fault {
        int Count = 0;
        double LastTime = 0;
        std::vector<std::string> Examples;
    };

    void Event_ResetToOrigin(const glm::mat4& resetTransform);
    Routine WatchSteps();
    Routine WatchFrames();
    void CheckStep();
    void CheckFrame();
    void CheckPicture(const Character& runner);
    void CheckCamera(const Character& runner);
    void CheckDisplay(const Character& runner);
    void CheckWalls(const Character& runner);
    void CheckMovement(const char* what, const glm::vec3& movement, const SpeedLimits& limits, float seconds);
    SpeedLimits FindLimits(const Character& runner) const;
    void Add(const std::string& fault, const std::string& details);

    std::map<std::string, Fault> m_faults;
    Ref<Character> m_runner;
    glm::vec3 m_position{0};      // after the last step
    glm::vec3 m_shownPosition{0}; // in the last frame
    bool m_isShown = false;
    State m_state{};
    State m_previousState{};   // the one before m_state
    SpeedLimits m_limits;      // in the last step
    SpeedLimits m_frameLimits; // of all steps since the last frame
    int m_framesWithWrongCamera = 0;
    int m_framesWithWrongMeter = 0;
};

} // namespace Zephrun
