#pragma once

#include "core/events/PQEventDispatch.h"
#include "platform/data/Resources.h"
#include "runner/character/Team.h"
#include "tests/platform/EngineTest.h"
#include "tests/track/AuthoredObject.h"
#include "track/builder/TracksManager.h"
#include "track/supply/TrackResourcesManager.h"

// The tracks' scene with the small zones of tests/track/data, loaded and ready to be built upon.
class TrackWorld : public EngineTest {
protected:
    using Lane = Zephrun::TrackPiece::Lane;

    TrackWorld() {
        using namespace Zephrun;
        Resources::AddFolder(SOURCE_FOLDER "/tests/track/data");
        EXPECT_TRUE(Scenes::Load("s_tracks"));
        RunFrames(3);
        EXPECT_TRUE(TrackResourcesManager::IsLoaded());
    }
    ~TrackWorld() override { platform::Resources::ForgetFolders(); }

    static Zephrun::TracksManager& Builder() { return *Zephrun::TracksManager::Instance(); }
    static Zephrun::Track& MainTrack() { return *Builder().GetTrack(Zephrun::Track::Type::Main); }
    static Zephrun::TrackGenerator& MainGenerator() {
        return *Builder().GetTrackGenerator(Zephrun::Track::Type::Main);
    }

    // A section with these segments, to be read only.
    static Zephrun::TemplateSection& Author(const std::string& segments, const std::string& attributes = "") {
        return *ReadAuthored("<section name='Test' " + attributes + ">" + segments + "</section>")
                    .Get<Zephrun::TemplateSection>();
    }
    // Such a section, laid at the end of the main track within the call. The last segment is returned.
    static Zephrun::TrackSegment& Lay(const std::string& segments, bool restrictGaps = false) {
        Zephrun::TemplateSection& section = Author(segments);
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

    // As the game does at its start.
    void BuildTrack() {
        Zephrun::PQEventDispatch::GenerateEvent(Zephrun::EventNames::InitialGameLoadComplete);
        for (int i = 0; i < 200 && !Builder().IsReadyForRun(); ++i) RunFrames(1);
        ASSERT_TRUE(Builder().IsReadyForRun());
    }
    // With one character, who runs on in the middle.
    static Zephrun::Character& StartRun() {
        using namespace Zephrun;
        using enum CharacterDefines::Type;
        Object& object = Object::Make("character");
        Character& character = object.Add<Character>();
        Object::Make("team").Add<Team>().InitialiseCharacters({nullptr, &object, nullptr},
                                                              {None, Velko, None});
        PQEventDispatch::GenerateEvent(EventNames::StartRunning);
        return character;
    }
};
