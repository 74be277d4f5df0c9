#include "store/events/EventSegments.h"

#include "core/save/PQPropertyList.h"

#include <ranges>

namespace Zephrun {

EventSegments EventSegments::CreateFromServerData(const std::vector<EventSegmentEntry>& entries) {
    constexpr std::size_t maxBands = 100; // each is at least one percent of the players
    EventSegments segments;
    for (const EventSegmentEntry& entry : entries | std::views::take(maxBands))
        segments.m_segments.push_back({static_cast<float>(entry.m_percent), entry.m_score});
    return segments;
}

int32_t EventSegments::CalcSegment(int64_t score) const {
    const auto band =
        std::ranges::find_if(m_segments, [score](const Segment& s) { return s.MinScore <= score; });
    return static_cast<int32_t>(band - m_segments.begin());
}

double EventSegments::CalcPercentage(int64_t score) const {
    const int32_t band = CalcSegment(score);
    // The scores and percentages at the two ends of the band. The scores are too high for a float.
    double highPercentage = GetPercentage(band - 1), lowPercentage = GetPercentage(band);
    double highScore = static_cast<double>(GetMinScore(band - 1));
    const double lowScore = static_cast<double>(GetMinScore(band));
    if (band == 0) {
        if (m_segments.empty()) return 100;
        // The best player's score is unknown, so it is extrapolated from the next band.
        const double span = GetPercentage(1) - lowPercentage;
        if (span == 0) return lowPercentage;
        highPercentage = 1;
        highScore = lowScore + lowPercentage * (lowScore - static_cast<double>(GetMinScore(1))) / span;
    }
    if (highScore == lowScore) return lowPercentage;
    const double position = (static_cast<double>(score) - lowScore) / (highScore - lowScore);
    return std::max(1.0, lowPercentage + (highPercentage - lowPercentage) * position);
}

void EventSegments::OnPropertyStoreSave(const EventSegments* segments, PQPropertyList& propertyList,
                                        std::string_view prefix) {
    const int32_t count = segments ? segments->GetNumEntries() : 0;
    propertyList.AddProperty(Format("{0}Event_SegmentsSize", prefix), count);
    for (int32_t i = 0; i < count; ++i) {
        const Segment& segment = segments->m_segments[i];
        propertyList.AddProperty(Format("{0}Event_SegmentMinScore{1}", prefix, i), segment.MinScore);
        propertyList.AddProperty(Format("{0}Event_SegmentPercentage{1}", prefix, i), segment.Percentage);
    }
}

EventSegments EventSegments::OnPropertyStoreLoad(const PQPropertyList& propertyList,
                                                 std::string_view prefix) {
    EventSegments segments;
    const int32_t count = propertyList.AsInt(Format("{0}Event_SegmentsSize", prefix));
    for (int32_t i = 0; i < count; ++i) {
        const std::string minScore = Format("{0}Event_SegmentMinScore{1}", prefix, i);
        if (!propertyList.PropertyValid(minScore)) break; // the count is damaged
        segments.m_segments.push_back(
            {propertyList.AsFloat(Format("{0}Event_SegmentPercentage{1}", prefix, i)),
             propertyList.AsLong(minScore)});
    }
    return segments;
}

} // namespace Zephrun
