/*
 * Checks how XML templates of sections, segments and placeables turn into values. Most of the work
 * is done by reading a short literal and comparing lanes, positions or flags with a table. The
 * last test instead writes files into a folder and registers it with Resources, so that a list and
 * its includes are found by path.
 */
#include "track/segments/TemplateGroups.h"

#include "platform/data/Resources.h"
#include "tests/TestFolder.h"
#include "tests/platform/EngineTest.h"
#include "tests/track/AuthoredObject.h"

namespace {

using namespace Zephrun;

class SectionFormat : public EngineTest {
protected:
    // Runs after the test body, so the folder registered there does not stay behind in the shared
    // Resources for the next test.
    ~SectionFormat() override { Resources::Reset(); }

    static const TemplateSegment& ReadSegment(std::string_view xml) {
        return *ReadXmlTemplate(xml).Get<TemplateSegment>();
    }
    // For example "Gap; Straight rail; None; ".
    static std::string DescribeLanes(const TemplateSegment& segment) {
        using enum TrackPiece::Lane;
        std::string lanes;
        for (const TrackPiece* piece : {segment.Piece(Left), segment.Piece(Middle), segment.Piece(Right)}) {
            lanes += piece ? EnumName(piece->PieceType()) : "None";
            if (piece && piece->IsRail()) lanes += " rail";
            if (piece && piece->IsGrapplex()) lanes += " grapplex";
            lanes += "; ";
        }
        return lanes;
    }
};

TEST_F(SectionFormat, LanesAreStraightUnlessTheSegmentSaysOtherwise) {
    // A type such as Rail marks each piece that exists, and a lane with None has nothing to mark.
    // A piece element changes its own lane and leaves the default in the other two.
    const std::pair<const char*, const char*> cases[] = {
        {"<segment/>", "Straight; Straight; Straight; "},
        {"<segment Lanes='Gap, None, Up'/>", "Gap; None; Up; "},
        {"<segment Lanes='Gap, None, Up' m_type='Rail'/>", "Gap rail; None; Up rail; "},
        {"<segment m_type='Energy' Lanes='None, Straight, None'/>", "None; Straight grapplex; None; "},
        {"<segment><piece m_lane='Right' m_isRail='true'/></segment>", "Straight; Straight; Straight rail; "},
    };
    for (const auto& [xml, lanes] : cases) EXPECT_EQ(DescribeLanes(ReadSegment(xml)), lanes) << xml;
}

TEST_F(SectionFormat, PositionsFollowFromTheLaneAndItsLevel) {
    // A lane shifts x by 1.6 and a level raises y by 2, so the right lane with "Straight 2" lies
    // at 4. A position is added to that: -0.5 1 5 becomes 1.6 - 0.5 = 1.1 and 4 + 1 = 5. The lane
    // Any adds nothing, and m_level='1' gives a height of 2.
    const std::pair<std::string, glm::vec3> cases[] = {
        {"<obstacle m_lane='Left' Distance='15'/>", {-1.6f, 0, 15}},
        {"<obstacle Distance='5' m_lane='Right'/>", {1.6f, 4, 5}},
        {"<obstacle m_lane='Right' position='-0.5 1 5'/>", {1.1f, 5, 5}},
        {"<object><TrackObject m_lane='Right' Distance='20'/><Hoop/></object>", {1.6f, 4, 20}},
        {"<object position='1 0 20'><TrackObject m_lane='Any'/><Hoop/></object>", {1, 0, 20}},
        {"<piece m_lane='Left' m_level='1'/>", {-1.6f, 2, 0}},
    };
    for (const auto& [child, position] : cases) {
        const TemplateSegment& segment =
            ReadSegment("<segment Lanes='Straight, Straight, Straight 2'>" + child + "</segment>");
        EXPECT_LT(glm::distance(segment.Owner().Children()[0]->LocalPosition(), position), 0.001f) << child;
    }
}

TEST_F(SectionFormat, KeepsTheNotesOfTheAuthor) {
    const auto& section = *ReadXmlTemplate("<section m_isTutorial='true' m_groupMask='6'>"
                                           "<segment m_endPositions='0 0 30, 0 4 30, 0 0 30'/></section>")
                               .Get<TemplateSection>();
    EXPECT_TRUE(section.IsTutorial());
    EXPECT_FALSE(section.IsInGroup(static_cast<int>(TemplateGroups::Group::Main)));
    EXPECT_TRUE(section.IsInGroup(static_cast<int>(TemplateGroups::Group::Grapplex)));
    const TemplateSegment& segment = *section.TemplateSegments()[0];
    EXPECT_EQ(segment.EndPositions().at(1), glm::vec3(0, 4, 30));
    // Without rotations in the XML there is still one entry for each end position. Its four
    // components are zero, which is not the identity rotation, whose w is 1.
    EXPECT_EQ(segment.EndRotations(), std::vector<glm::quat>(3, glm::quat(0, 0, 0, 0)));
}

TEST_F(SectionFormat, AListKeepsTheOrderOfIncludedFilesAndSkipsABrokenOne) {
    const TestFolder folder;
    std::filesystem::create_directory(folder / "Track");
    // Each stream is a temporary that is closed at the end of its statement, so the files are
    // complete before Load reads them.
    std::ofstream(folder / "Track/Boss.xml") << "<object><section name='A'/><include File='Track/Broken'/>"
                                                "<include File='Track/More'/><section name='D'/></object>";
    std::ofstream(folder / "Track/More.xml") << "<object><section name='B'/><section name='C'/></object>";
    // The line break puts the faulty section on the second line, which the error has to name.
    std::ofstream(folder / "Track/Broken.xml") << "<object>\n<section size='3'/></object>";
    Resources::AddFolder(folder.Path());
    std::string names;
    for (const auto& section : TemplateGroups::Load(TemplateGroups::Group::Boss)) names += section->Name();
    EXPECT_EQ(names, "ABCD");
    const std::vector<std::string> errors = TakeErrors();
    ASSERT_EQ(errors.size(), 1u);
    EXPECT_NE(errors[0].find("Broken.xml:2: "), std::string::npos) << errors[0];
}

} // namespace
