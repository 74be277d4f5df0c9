#pragma once

#include "platform/maths/Curve.h"
#include "platform/objects/EventList.h"
#include "platform/objects/Object.h"

#include <array>
#include <string>
#include <vector>

namespace platform {

// Members of objects and components over time, with calls at set times. Written for one object and all below
// it, and shared by every object of the same form. In data it stands in the object that it animates:
//
//     <clip name="run" length="0.6" loop="true">
//       <keys of="arm.rotation" x="0 -40 0, 0.3 40 0, 0.6 -40 0"/>
//       <keys of="lamp.Light.m_colour" value="0 #FF0000, 0.3 #FFFF00"/>
//       <keys of="ball.active" value="0 false, 0.3 true"/>
//       <call at="0.3" do="this.SwitchToBall()"/>
//     </clip>
//
// A number follows a Curve. Points, colours and rotations are keyed whole, with straight lines between the
// keys, or by curves for their parts x, y, z and w; a part without keys keeps its value. All else changes at
// once. Without a length the clip ends with its last key or call.
struct Clip {
    // Somebody on the animated object or below it.
    struct Locator {
        std::string Object;         // the first one of this name; empty for the animated one
        const ClassInfo* Component; // none for the object itself

        Entity* FindOn(platform::Object& animated) const;
    };
    struct Step {
        float Time;
        Value To;
    };
    struct Track {
        Locator On;
        Property Target;
        std::array<Curve, 4> Channels; // of a rotation: Euler angles
        std::vector<Step> Steps;       // of what cannot change little by little
    };
    struct TimedCalls {
        float Time;
        // On every object their targets are others.
        std::vector<std::pair<Locator, EventList::AuthoredCall>> Calls;
    };

    // How many numbers a value of the type is made of: 0 when it cannot change little by little.
    static int ChannelCount(const ValueType& type);
    float LastTime() const;

    std::string Name;
    float Length = 0;
    bool Loops = false;
    std::vector<Track> Tracks;
    std::vector<TimedCalls> Calls; // in the order of their times
};

} // namespace platform
