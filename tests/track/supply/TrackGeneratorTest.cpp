/*
 * Replaces the generator's templates with small named sections, lays segments and compares the
 * section names as a string such as "AANN". MakeSections builds the templates from short text, and
 * Generate lays one segment at a time and notes which section it came from. The generator keeps
 * its mode, its difficulty and its pending requests between calls, so each expected string depends
 * on what was laid and requested before it.
 */
#include "tests/track/TrackWorld.h"

#include "platform/objects/Random.h"
#include "platform/text/Format.h"
#include "track/supply/TrackGeneratorTemplates.h"

namespace {

using namespace Zephrun;

// Lays ad hoc sections on the main track and identifies them by name.
class TrackGeneratorTest : public TrackWorld {
protected:
    // Creates one-segment sections from "name attributes; name attributes".
    static TemplateGroups::TemplateSectionList MakeSections(const std::string& sections) {
        std::string text;
        std::string_view rest = sections;
        while (!rest.empty()) {
            const std::string_view one = Trim(rest.substr(0, rest.find(';')));
            // Drops the entry together with its semicolon. For the last entry find returns npos,
            // and taking the minimum first removes exactly what is left instead of letting npos +
            // 1 wrap to 0.
            rest.remove_prefix(std::min(rest.find(';'), rest.size() - 1) + 1);
            // The name ends at the first space; without one the whole entry is the name and the
            // attributes are empty.
            const std::size_t end = std::min(one.find(' '), one.size());
            text += Format("<section name='{0}' {1}><segment name='S-'/></section>", one.substr(0, end),
                           one.substr(end));
        }
        const std::vector<TemplateSection*> found =
            ReadXmlTemplate("<object>" + text + "</object>")
                .GetAllInSubtree<TemplateSection>(Object::Include::Inactive);
        return {found.begin(), found.end()};
    }
    // Lays segments and returns the names of their sections, concatenated.
    static std::string Generate(int segments) {
        std::string names;
        for (int i = 0; i < segments; ++i) {
            // With true as the last argument the segment is finished when StartRoutine returns, so
            // the section can be read straight away. With false the routine needs frames to run.
            Builder().StartRoutine(MainGenerator().GenerateNextSegment(Lane::Middle, false, true));
            names += MainGenerator().LastSection() ? MainGenerator().LastSection()->Name() : "-";
        }
        return names;
    }
    // For tests where the order is random and only the set of sections laid is fixed.
    static std::string Sorted(std::string names) {
        std::ranges::sort(names);
        return names;
    }
};

TEST_F(TrackGeneratorTest, PicksAThemeAndLaysOnlyItsSections) {
    const auto sections = MakeSections("A m_themes='Rings'; B m_themes='Rings Enemies'; C");
    const std::pair<float, std::string> cases[] = {{0, "ABC"}, {0.5f, "AB"}, {0.9f, "B"}};
    for (const auto& [draw, names] : cases) {
        // Queued before the templates are set, so that the choice of theme gets this value. A draw
        // of 0 leaves all sections in use, 0.5 picks Rings and so A and B, and 0.9 picks Enemies,
        // which only B has.
        Random::Queue({draw});
        MainGenerator().OverrideTemplates(sections, true);
        EXPECT_EQ(Sorted(Generate(static_cast<int>(names.size()))), names) << draw;
    }
}

TEST_F(TrackGeneratorTest, LaysEverySectionOfADifficultyBeforeRepeatingOne) {
    MainGenerator().OverrideTemplates(
        MakeSections("A m_difficultyMax='3'; B m_difficultyMax='3'; C m_difficultyMin='2' "
                     "m_difficultyMax='3'; D m_difficultyMin='2' m_difficultyMax='2'; "
                     "R m_isGroundRails='true'; E m_isTunnelExit='true'"),
        true);
    // C and D need difficulty 2 and are left out at first. R and E are never laid in normal
    // generation, as ground rails and tunnel exits come only on request.
    EXPECT_EQ(Sorted(Generate(2)), "AB");
    EXPECT_EQ(Sorted(Generate(2)), "AB");
    TrackGenerator::ChangeDifficulty(2);
    // The change starts a new round at once: A and B are available again although both were just
    // laid.
    EXPECT_EQ(Sorted(Generate(4)), "ABCD");
    EXPECT_EQ(TrackGenerator::CurrentDifficulty(), 2);
}

TEST_F(TrackGeneratorTest, LaysSpecificAndOrderedSectionsOnRequest) {
    MainGenerator().OverrideTemplates(MakeSections("N"), true);
    const auto special = MakeSections("A; B; C");
    Generate(1);
    MainGenerator().SetGenerationToSpecific(*special[0], 2, true);
    // After the two requested sections generation returns to normal by itself.
    EXPECT_EQ(Generate(4), "AANN");
    // Without forceNow the request waits for the current section to end, but it replaces another specific
    // section at once.
    MainGenerator().SetGenerationToSpecific(*special[0], 0, false);
    // A count of 0 sets no limit, so A goes on until another request replaces it.
    EXPECT_EQ(Generate(4), "NAAA");
    MainGenerator().SetGenerationToSpecific(*special[1], 1, false);
    EXPECT_EQ(Generate(3), "BNN");
    MainGenerator().SetGenerationToOrdered(special, true, true);
    // The list starts at once and begins again after its last section.
    EXPECT_EQ(Generate(5), "ABCAB");
    MainGenerator().SetGenerationToNormal(false);
    // Without force one more section of the list is laid, the C that was next, before normal
    // generation resumes.
    EXPECT_EQ(Generate(2), "CN");
}

TEST_F(TrackGeneratorTest, ASectionRequestedDuringAssemblyStartsAtItsFirstSegment) {
    const std::string plain = "<segment name='S-'/>";
    TemplateSection& tunnel = MakeSection(plain);
    TemplateSection& exit = MakeSection(plain + plain);
    MainGenerator().SetGenerationToSpecific(tunnel, 0, true);
    // Passing false leaves the segment in assembly, so the next request arrives while the tunnel
    // section is still being laid.
    Builder().StartRoutine(MainGenerator().GenerateNextSegment(Lane::Middle, false, false));
    MainGenerator().SetGenerationToSpecific(exit, 1, false);
    RunFrames(5);
    EXPECT_EQ(MainGenerator().LastSection(), &tunnel);
    Generate(2);
    EXPECT_EQ(MainGenerator().LastSection(), &exit);
    // Both segments of the exit were laid, so the request did not count the segment in assembly as
    // the exit's first. The count of 1 is then used up and the generator is back to normal.
    EXPECT_EQ(MainTrack().Sections().back()->Segments().size(), 2u);
    EXPECT_FALSE(MainGenerator().IsLayingSpecificSection());
}

TEST_F(TrackGeneratorTest, QueuesTunnelExitsAndGroundRails) {
    MainGenerator().OverrideTemplates(MakeSections("N; R m_isGroundRails='true'; E m_isTunnelExit='true'"),
                                      true);
    MainGenerator().GenerateGroundRails();
    // The rails wait for one normal section and are laid once. A tunnel exit instead replaces the
    // endless tunnel section at once.
    EXPECT_EQ(Generate(3), "NRN");
    const auto tunnel = MakeSections("T");
    MainGenerator().SetGenerationToSpecific(*tunnel[0], 0, true);
    Generate(2);
    MainGenerator().GenerateTunnelExit();
    EXPECT_EQ(Generate(2), "EN");
}

TEST_F(TrackGeneratorTest, FallsBackToTheNearestDifficulty) {
    MainGenerator().OverrideTemplates(
        MakeSections("A m_difficultyMin='4' m_difficultyMax='5'; B m_difficultyMin='7' m_difficultyMax='9'"),
        true);
    // No section fits the difficulty at the start, so the closest range is used: A from below, and
    // B when the difficulty is 10.
    EXPECT_EQ(Generate(2), "AA");
    TrackGenerator::ChangeDifficulty(10);
    EXPECT_EQ(Generate(3), "BBB");
    // One error for each difficulty without a match, not one for each of the five sections laid.
    EXPECT_EQ(TakeErrors().size(), 2u);

    MainGenerator().SetGenerationToSpecific(*MakeSections("T")[0], 0, true);
    Generate(1);
    MainGenerator().GenerateTunnelExit();
    // With no exit among the templates, one more T is laid and normal generation then takes over.
    EXPECT_EQ(Generate(2), "TB");
    MainGenerator().OverrideTemplates({}, true);
    Generate(3); // lays nothing and does not throw
    TakeErrors();
}

TEST_F(TrackGeneratorTest, LoadsAnotherGroupForARun) {
    EXPECT_FALSE(TrackGeneratorTemplates::TryLoadTrackTemplatesIntoGenerator("main", MainGenerator()));
    EXPECT_FALSE(TrackGeneratorTemplates::TryLoadTrackTemplatesIntoGenerator("boss", MainGenerator()));
    EXPECT_FALSE(TrackGeneratorTemplates::TryLoadTrackTemplatesIntoGenerator("", MainGenerator()));
    // Of the names tried here only this one loads, and its sections are used from the next segment
    // on until UseStandardTemplates puts the usual ones back.
    EXPECT_TRUE(TrackGeneratorTemplates::TryLoadTrackTemplatesIntoGenerator("RAILS", MainGenerator()));
    EXPECT_EQ(Generate(1), "RailsA");
    MainGenerator().UseStandardTemplates(true);
    EXPECT_NE(Generate(1), "RailsA");
}

} // namespace
