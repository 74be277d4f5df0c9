#pragma once

#include "server/records/EventRecords.h"

namespace Zephrun {

class PQPropertyList;

// The bands of a global event, from the best to the last. Each has the lowest score of its
// players, and the percentage of all players who reach that score.
class EventSegments {
public:
    static EventSegments CreateFromServerData(const std::vector<EventSegmentEntry>& entries);
    static EventSegments OnPropertyStoreLoad(const PQPropertyList& propertyList, std::string_view prefix);
    // Null means that there are no bands.
    static void OnPropertyStoreSave(const EventSegments* segments, PQPropertyList& propertyList,
                                    std::string_view prefix);

    int32_t GetNumEntries() const { return static_cast<int32_t>(m_segments.size()); }
    // The band of a score. Returns the number of bands for a score below all of them.
    int32_t CalcSegment(int64_t score) const;
    float GetPercentage(int32_t index) const { return IsValid(index) ? m_segments[index].Percentage : 100; }
    int64_t GetMinScore(int32_t index) const { return IsValid(index) ? m_segments[index].MinScore : 0; }
    // Returns P for a score among the best P percent, interpolated between the bands.
    double CalcPercentage(int64_t score) const;

private:
    struct Segment {
        float Percentage;
        int64_t MinScore;
    };

    bool IsValid(int32_t index) const { return index >= 0 && index < GetNumEntries(); }

    std::vector<Segment> m_segments;
};

} // namespace Zephrun
