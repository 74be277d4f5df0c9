#pragma once

#include "tests/RoadAhead.h"

#include <map>

// What a player knows of the road from the picture alone. A hazard or gap counts once the picture has shown
// it for the time that a player needs to react: inside the camera's view, a few pixels high, and not hidden
// by an obstacle, the scenery or a crest of the road.
class RoadSight {
public:
    static constexpr double ReactionTime = 0.4;
    static constexpr double SecondsBetweenLooks = 1.0 / 15; // drawing the depth picture takes long

    struct Sight {
        double Duration = 0;
        double Begin = 0; // in real time, without the time during which it was hidden again
        bool IsKnown() const { return Duration >= ReactionTime; }
    };

    // Adds what the current picture shows. Call it in each frame.
    void Look(const Zephrun::Character& runner);
    Sight Find(const RoadAhead::Source& source) const;
    // Removes the hazards and gaps that the player does not know yet.
    void Limit(RoadAhead& road) const;

private:
    std::map<RoadAhead::Source, Sight> m_seen;
    double m_lastLook = 0;
};
