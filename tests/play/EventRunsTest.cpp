#include "tests/Autopilot.h"
#include "tests/EventFixtures.h"
#include "tests/RunTest.h"
#include "track/builder/TracksManager.h"

#include <set>

namespace {

using namespace Zephrun;

struct EventTrack {
    const char* Parameter; // of the live event
    const char* Name;      // as the event names it, whatever the case
    TemplateGroups::Group Group;
};
const EventTrack EventTracks[] = {{"boss", "vorbek", TemplateGroups::Group::Boss},
                                  {"track", "UmbrikEvent", TemplateGroups::Group::UmbrikEvent},
                                  {"track", "WyndieEvent", TemplateGroups::Group::WyndieEvent},
                                  {"track", "FenloEvent", TemplateGroups::Group::FenloEvent},
                                  {"track", "PellaEvent", TemplateGroups::Group::PellaEvent},
                                  {"track", "brakkaevent", TemplateGroups::Group::BrakkaEvent}};

class EventRuns : public RunTest, public testing::WithParamInterface<EventTrack> {
protected:
    // Returns the name of the section that was laid last.
    static std::string LastSection() {
        const Track& track = *TracksManager::Instance()->GetTrack(Track::Type::Main);
        return track.GetLastSegment()->Section()->Name().substr(std::strlen("Section: "));
    }
};

TEST_P(EventRuns, TheAutopilotPlaysTheEventsOwnSectionsUnhurtUpToTheTopSpeed) {
    Start();
    SetTeam(Courier::Brakka, Courier::Velko, Courier::Umbrik);
    StartEventRun(MakeEventWith(GetParam().Parameter, GetParam().Name));
    Autopilot autopilot(*this);
    autopilot.SetSeeksPrizes(true);
    std::set<std::string> laid;
#ifdef __SANITIZE_ADDRESS__
    const double seconds = 20;
#else
    const double seconds = 220;
#endif
    const double end = Time::Scaled() + seconds;
    while (Time::Scaled() < end) {
        Runner().SetShieldMode(false); // it would hide a hit
        autopilot.Step();
        laid.insert(LastSection());
        ASSERT_FALSE(Movement().IsDeadState() || Runner().Invincibility().Invincible())
            << "hurt on " << Whereabouts();
    }
    std::size_t own = 0;
    for (const Ref<TemplateSection>& section : TemplateGroups::Load(GetParam().Group))
        own += laid.count(section->Name());
    EXPECT_GE(own, seconds / 25);
    if (GetParam().Group == TemplateGroups::Group::Boss) {
        EXPECT_GE(GetStat(Stat::VorbekHit_Run), (seconds - 10) / 10); // the first mine takes its time
    }
}

INSTANTIATE_TEST_SUITE_P(Play, EventRuns, testing::ValuesIn(EventTracks),
                         [](const auto& info) { return std::string(EnumName(info.param.Group)); });

} // namespace
