#include "tests/Autopilot.h"
#include "tests/EventFixtures.h"
#include "tests/RunTest.h"
#include "track/segments/TemplateGroups.h"
#include "track/segments/TrackSection.h"
#include "track/supply/TrackResourcesManager.h"

#include <fstream>
#include <set>

namespace {

using namespace Zephrun;
using Group = TemplateGroups::Group;

// Counts how often a road brings a section that the player has seen less than a minute before.
class Repeats : public RunTest, public testing::WithParamInterface<Group> {
protected:
    Repeats() {
        for (const Ref<TemplateSection>& section : TemplateGroups::Load(GetParam())) {
            if (!section->IsGroundRails() && !section->IsTunnelExit())
                m_names.insert("Section: " + section->Name());
        }
    }

    void StartOnRoad() {
        Start();
        if (GetParam() == Group::Main) return StartRun();
        const bool isBoss = GetParam() == Group::Boss;
        StartEventRun(
            MakeEventWith(isBoss ? "boss" : "track", isBoss ? "vorbek" : std::string(EnumName(GetParam()))));
    }

    // Returns the share of repeated sections in a run that stays at this difficulty.
    double Measure(int difficulty, double seconds) {
        SpeedDescriptor& ladder = *TrackResourcesManager::Instance()->GetSpeedDescriptor();
        Autopilot autopilot(*this);
        std::map<std::string, double> lastSeen;
        const TrackSection* current = nullptr;
        int repeated = 0, all = 0;
        const double start = Time::Scaled();
        while (Time::Scaled() < start + seconds) {
            ladder.SetProgressToLevel(difficulty - 1, true); // near its end, the next one is generated
            Score().SetCurrentHeldRings(1);
            autopilot.Step();
            const TrackSegment* segment = Runner().CurrentSegment();
            if (!segment || std::exchange(current, segment->Section()) == segment->Section() ||
                !m_names.contains(current->Name()))
                continue;
            const auto seen = lastSeen.find(current->Name());
            const bool isRepeated = seen != lastSeen.end() && Time::Scaled() - seen->second < 60;
            lastSeen[current->Name()] = Time::Scaled();
            if (Time::Scaled() < start + 60) continue; // there was no minute before
            ++all;
            repeated += isRepeated;
        }
        return static_cast<double>(repeated) / all;
    }

    std::set<std::string> m_names;
};

// The optimised test writes the shares at all difficulties to build/repeats_ROAD.txt.
TEST_P(Repeats, AreRareAtEveryDifficulty) {
#ifdef __SANITIZE_ADDRESS__
    const int step = 10;
    const double seconds = 120;
    const double limit = 0.5; // for a dozen sections
#else
    const int step = 1;
    const double seconds = 660;
    const double limit = 0.25; // the aim is 0.2, and a hundred sections leave some of it to chance
#endif
    StartOnRoad();
    std::ofstream file("build/repeats_" + std::string(EnumName(GetParam())) + ".txt");
    for (int difficulty = 10; difficulty > 0; difficulty -= step) {
        const double share = Measure(difficulty, seconds);
        file << "difficulty " << difficulty << ": " << std::lround(100 * share) << " %" << std::endl;
        EXPECT_LE(share, limit) << "at difficulty " << difficulty;
    }
}

INSTANTIATE_TEST_SUITE_P(Roads, Repeats,
                         testing::Values(Group::Main, Group::Boss, Group::UmbrikEvent, Group::WyndieEvent,
                                         Group::FenloEvent, Group::PellaEvent, Group::BrakkaEvent),
                         [](const auto& info) { return std::string(EnumName(info.param)); });

} // namespace
