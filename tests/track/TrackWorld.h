#pragma once

#include "core/events/PQEventDispatch.h"
#include "platform/data/Resources.h"
#include "platform/physics/Physics.h"
#include "platform/text/Format.h"
#include "runner/character/Team.h"
#include "tests/platform/EngineTest.h"
#include "tests/track/AuthoredObject.h"
#include "track/builder/TracksManager.h"
#include "track/supply/TrackResourcesManager.h"

// A fixture that loads the track scene with the small zones of tests/track/data. No segment is laid yet.
class TrackWorld : public EngineTest {
protected:
    using Lane = Zephrun::TrackPiece::Lane;

    TrackWorld() {
        using namespace Zephrun;
        m_engine.AddModule<Physics>();
        Resources::AddFolder(SOURCE_FOLDER "/tests/track/data");
        EXPECT_TRUE(Scenes::Load("s_tracks"));
        RunFrames(3);
        EXPECT_TRUE(TrackResourcesManager::IsLoaded());
    }
    ~TrackWorld() override { platform::Resources::Reset(); }

    static Zephrun::TracksManager& Builder() { return *Zephrun::TracksManager::Instance(); }
    static Zephrun::Track& MainTrack() { return *Builder().GetTrack(Zephrun::Track::Type::Main); }
    static Zephrun::TrackGenerator& MainGenerator() {
        return *Builder().GetTrackGenerator(Zephrun::Track::Type::Main);
    }

    // Creates a section template from the XML of its segments.
    static Zephrun::TemplateSection& MakeSection(std::string_view segments,
                                                 std::string_view attributes = "") {
        const std::string xml =
            platform::Format("<section name='Test' {0}>{1}</section>", attributes, segments);
        return *ReadXmlTemplate(xml).Get<Zephrun::TemplateSection>();
    }
    // Lays the segments at the end of the main track, within the call. Returns the last one.
    static Zephrun::TrackSegment& Lay(std::string_view segments, bool restrictGaps = false) {
        Zephrun::TemplateSection& section = MakeSection(segments);
        MainGenerator().SetGenerationToSpecific(section, 1, true);
        for (std::size_t i = 0; i < section.TemplateSegments().size(); ++i) {
            Builder().StartRoutine(MainGenerator().GenerateNextSegment(Lane::Middle, restrictGaps, true));
        }
        return *MainTrack().GetLastSegment();
    }
    static Zephrun::TrackSegment& LayPlain(int count = 1) {
        std::string segments;
        for (int i = 0; i < count; ++i) segments += "<segment name='Plain-'/>";
        return Lay(segments);
    }

    // Builds the first segments, as the game does at start-up.
    void BuildTrack() {
        Zephrun::PQEventDispatch::GenerateEvent(Zephrun::EventNames::InitialGameLoadComplete);
        for (int i = 0; i < 200 && !Builder().IsReadyForRun(); ++i) RunFrames(1);
        ASSERT_TRUE(Builder().IsReadyForRun());
    }
    // Starts a run with one character in the middle lane. It touches nothing and runs straight across gaps.
    static Zephrun::Character& StartRun() {
        using namespace Zephrun;
        using enum CharacterDefines::Type;
        Object& object = InstantiateXml(R"(<object name="character"><Character/>
            <CharacterParametersOverride>
              <m_characterParameters m_debugInvincible="true" m_rigidbodyInterpolation="false"/>
            </CharacterParametersOverride>
            <MainTrackMovementControllerParametersOverride>
              <m_mainTrackMovementParameters m_laneChangeRatio="0 0, 0.25 1" m_laneChangeRatioRails="0 0, 0.3 1"/>
            </MainTrackMovementControllerParametersOverride></object>)");
        Object::Make("team").Add<Team>().InitialiseCharacters({nullptr, &object, nullptr},
                                                              {None, Velko, None});
        PQEventDispatch::GenerateEvent(EventNames::StartRunning);
        return *object.Get<Character>();
    }
};
