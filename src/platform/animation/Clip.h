#pragma once

#include "platform/maths/Curve.h"
#include "platform/objects/EventList.h"
#include "platform/objects/Object.h"

#include <array>
#include <string>
#include <vector>

namespace platform {

// An animation clip: keyframed members of objects and components, and calls at given times. It animates one
// object's subtree and is shared by all objects with the same structure. In data it is written inside the
// object that it animates:
//
//     <clip name="run" length="0.6" loop="true">
//       <keys of="arm.rotation" x="0 -40 0, 0.3 40 0, 0.6 -40 0"/>
//       <keys of="lamp.Light.color" value="0 #FF0000, 0.3 #FFFF00"/>
//       <keys of="ball.active" value="0 false, 0.3 true"/>
//       <call at="0.3" do="this.SwitchToBall()"/>
//     </clip>
//
// A number follows a Curve. Vectors, colours and rotations are either keyed as a whole, with linear
// interpolation, or by one curve per channel (x, y, z, w); a channel without keys keeps its value. Other
// types change in steps. Without a length, the clip ends at its last key or call.
//
// With smooth="true" the clip's keys have no slopes; the curves pass through them without corners and without
// overshooting. Keys with repeat="true" start again after their last key, for a cycle inside a longer clip.
struct Clip {
    // Identifies an object or component in the animated object's subtree.
    struct Locator {
        std::string Object;         // a descendant's name; empty for the animated object
        const ClassInfo* Component; // null for the object itself

        Entity* FindOn(platform::Object& animated) const;
    };
    struct Step {
        float Time;
        Value To;
    };
    struct Track {
        Locator On;
        Property Target;
        std::array<Curve, 4> Channels; // Euler angles for a rotation
        std::vector<Step> Steps;       // for types that cannot be interpolated
        float Period = 0;              // the time after which the keys repeat; 0 if they do not

        float LastTime() const;
    };
    struct TimedCalls {
        float Time;
        // The targets are resolved separately for each animated object.
        std::vector<std::pair<Locator, EventList::AuthoredCall>> Calls;
    };

    // The number of floats in a value of this type, or 0 if it cannot be interpolated.
    static int ChannelCount(const ValueType& type);
    float LastTime() const;

    std::string Name;
    float Length = 0;
    bool Loops = false;
    std::vector<Track> Tracks;
    std::vector<TimedCalls> Calls; // sorted by time
};

} // namespace platform
