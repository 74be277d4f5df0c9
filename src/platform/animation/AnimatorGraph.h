#pragma once

#include "platform/data/Asset.h"
#include "platform/maths/Curve.h"

#include <filesystem>
#include <span>
#include <vector>

#include <glm/vec2.hpp>

namespace platform {

// The states of an animator and the transitions between them:
//
//     <animator>
//       <parameter name="Enable_Track" value="1"/>
//       <state name="Run" clip="run" speed="Speed_Value">
//         <transition to="Jump" when="Enable_Jump" blend="0.1"/>
//       </state>
//       <state name="Jump" clip="jump">
//         <transition to="Run" when="!Enable_Jump end"/>
//       </state>
//       <state name="Fall" clip="fall" time="Falling_Value" range="0 2"/>
//       <any>
//         <transition to="Fall" when="Falling_Value>0"/>
//       </any>
//     </animator>
//
// An animator starts in the first state. A transition fires when all conditions in "when" are true: a
// parameter is non-zero ("Name"), zero ("!Name"), or greater or less than a number; "end" is true when a
// non-looping clip has ended. Parameters start at 0 unless they are listed. A transition in <any> does not
// leave the states that it lists in "except".
//
// A parameter can drive the speed of a state's clip; the optional curve "tempo" maps its value to the speed.
// It can also drive the clip's time; "range" then gives the values for the clip's start and end, and
// "damping" the seconds by which the clip lags, which hides the steps of a value that changes only in physics
// steps.
class AnimatorGraph : public Asset {
    REFLECTED
public:
    static constexpr std::string_view FileExtensions[] = {".xml"};
    static std::shared_ptr<Asset> LoadFile(const std::filesystem::path& file); // throws DataError

    // Builds a graph with one state per clip, entered from any state by the trigger of the same name.
    static std::shared_ptr<const AnimatorGraph> FromClips(std::span<const std::string> clips);

    static constexpr int None = -1;

    struct Parameter {
        int32_t Hash; // hash of its name
        float Initial = 0;
    };
    struct Condition {
        enum class Test { On, Off, Above, Below, ClipEnd };
        Test Kind;
        int Parameter = None;
        float Threshold = 0;
    };
    struct Transition {
        int To;
        float Blend = 0; // seconds
        std::vector<Condition> Conditions;
        std::vector<int> Except; // states
    };
    struct State {
        std::string Name;
        std::string Clip;
        int Speed = None; // parameter index
        int Time = None;  // parameter index
        glm::vec2 TimeRange{0, 1};
        float Damping = 0;
        Curve Tempo;
        std::vector<Transition> Transitions;
    };

    int FindState(std::string_view name) const;
    int FindParameter(int32_t hash) const;

    std::vector<Parameter> Parameters;
    std::vector<State> States;
    std::vector<Transition> GlobalTransitions;
};

} // namespace platform
