#include "app/GameHost.h"
#include "platform/data/Resources.h"
#include "platform/objects/Layers.h"
#include "shell/LayerNames.h"
#include "tests/TestFolder.h"
#include "tests/platform/EngineTest.h"
#include "tests/track/TrackDataCheck.h"

#include <fstream>

namespace {

using namespace Zephrun;
using Path = std::filesystem::path;

class TrackData : public EngineTest {
protected:
    TrackData() {
        GameHost::AddDataFolders();
        Layers::SetNames(LayerNames::All);
    }
    ~TrackData() override { Resources::Reset(); }

    static std::string Faults() {
        std::string all;
        for (const std::string& fault : TrackDataCheck::FindFaults()) all += fault + "\n";
        return all;
    }

    // Overrides a data file with a copy in which the first `from` is replaced. An empty `from` replaces the
    // whole file.
    void Change(const std::string& file, const std::string& from, const std::string& to) {
        std::string text = from.empty() ? "" : Resources::LoadText(file).value();
        const std::size_t at = text.find(from);
        ASSERT_NE(at, std::string::npos) << from;
        const Path path = m_changed / (file + ".xml");
        std::filesystem::create_directories(path.parent_path());
        std::ofstream(path) << text.replace(at, from.size(), to);
        Resources::AddFolder(m_changed.Path());
    }
    static void ExpectFaults(std::initializer_list<std::string_view> expected) {
        const std::string faults = Faults();
        for (const std::string_view fault : expected)
            EXPECT_NE(faults.find(fault), std::string::npos) << fault << "\nis not among\n" << faults;
    }

    const TestFolder m_changed;
};

TEST_F(TrackData, TheGamesDataHasNoFaults) { EXPECT_EQ(Faults(), ""); }

TEST_F(TrackData, ReportsFaultsInTheScene) {
    const std::pair<const char*, const char*> changes[] = {
        {"<object name=\"main\">", "<object name='main' rotation='0 90 0'>"},
        {"m_group=\"Rails\"", "m_group='Boss'"},
        {"\"PooledSection\" m_prefab=\"section\"", "'PooledSection' m_prefab='segment'"},
        {"m_poolName=\"Spring\"", "m_poolName='Sprung'"},
        {"objects/hoop", "objects/nothing"},
        {"m_behaviour=\"ExpandIfFull\"", ""},
        {"\"Plain-01\"", "'Plain-01' Lanes='Straight, Gap, Straight'"},
        {"Tunnel, Tunnel, Tunnel", "Tunnel, Tunnel, Straight"},
        {"<m_speeds>", "<m_speeds><item/>"}};
    for (const auto& [from, to] : changes) Change("scenes/s_tracks", from, to);
    ExpectFaults({"s_tracks: the main track must be at the origin", "the track Rails needs",
                  "\"PooledSection\" has no template", "has no pool \"Spring\"",
                  "\"ObjectHoop\" has no template", "\"PooledSegment\" cannot grow", "the start section must",
                  "the tunnel section must", "has 11 levels",
                  "Track/Rails: has no normal section at difficulty 11"});
}

TEST_F(TrackData, ReportsFaultsInSections) {
    Change("Track/Grapplex", "", "<object");
    Change("Track/Main", "", R"xml(<object>
      <section name="A" m_difficultyMax="4" m_themes="Rings">
        <segment name="Plain" Lanes="Straight, Straight, None"/>
        <segment name="Wide-" m_type="VariableGap"><object/></segment>
        <segment name="Low-" Lanes="Straight, Straight, TurnLeft">
          <obstacle m_type="Low" m_lane="Any"><TrackMovable/></obstacle>
          <obstacle m_type="Mine" m_lane="Left" position="1.6 0 15"/>
          <obstacle m_type="Trap" m_lane="Middle" m_placement="Triple"/>
          <object name="bare"><Hoop/></object>
          <object name="hoop"><TrackObject/><Hoop/><TrackMovable/></object>
        </segment>
        <segment name="High-"><piece m_lane="Middle" position="0 4 0"/></segment>
      </section>
      <section name="A" m_difficultyMin="6" m_difficultyMax="10" m_type="Rails"/>
      <section name="Never" m_difficultyMin="3"/>
      <section name="Exit" m_difficultyMax="9" m_themes="Orbs" m_isTunnelExit="true"/>
    </object>)xml");
    ExpectFaults({"Track/Grapplex: ",
                  "Track/Main: has no normal section at difficulty 5",
                  "has no ground rails at difficulty 1",
                  "has no tunnel exit at difficulty 10",
                  "\"A\" can open a run",
                  "at difficulty 2 ground rails or a tunnel exit have a theme",
                  "\"A\" is used twice",
                  "\"A\" does not have the track type Main",
                  "\"Never\" has an empty difficulty range",
                  "\"Exit\" has no segments",
                  "\"A/Plain\" has no \"-\"",
                  "\"A/Plain\" has no piece in the lane Right",
                  "\"A/Wide-\" is a variable gap",
                  "\"A/Wide-\" has a child that is never spawned",
                  "Low of \"A/Low-\" is not on a piece",
                  "Mine of \"A/Low-\" is not on a piece",
                  "\"A/Low-/bare\" has no TrackObject",
                  "\"A/Low-/hoop\" needs an activation distance",
                  "the pool \"ObjectHoop\" has no TrackMovable",
                  "in the lane Middle must not have a position",
                  "Zone4: has no piece TurnLeft for the lane Right",
                  "Zone2: has no obstacle Trap, Triple",
                  "\"Hurdle\" needs a TrackMovable"});
}

TEST_F(TrackData, ReportsRowsOfRingsThatLeadIntoAWallOrAMine) {
    Change("Track/Main/Jog", "", R"xml(<object>
      <section name="Late" m_difficultyMax="10">
        <segment name="A-"><use template="track/rings" m_lane="Left" Distance="2"/></segment>
        <segment name="B-"><obstacle m_type="Block" m_lane="Left" Distance="1"/></segment>
      </section>
      <section name="Shut" m_difficultyMax="10"><segment name="A-">
        <use template="track/rings" m_lane="Left" Distance="2" Length="10"/>
        <obstacle m_type="Block" m_lane="Left" Distance="24"/>
        <obstacle m_type="Block" m_lane="Middle" Distance="16"/>
      </segment></section>
      <section name="Open" m_difficultyMax="10"><segment name="A-">
        <use template="track/rings" m_lane="Left" Distance="2" Length="10"/>
        <obstacle m_type="Block" m_lane="Left" Distance="24"/>
        <obstacle m_type="Low" m_lane="Middle" Distance="16"/>
        <use template="track/rings" m_lane="Right" Distance="5" Length="10"/>
        <obstacle m_type="High" m_lane="Right" Distance="17"/>
      </segment></section>
      <section name="Slow" m_difficultyMax="2">
        <segment name="A-"><use template="track/rings" m_lane="Left" Distance="4"/></segment>
        <segment name="B-"><obstacle m_type="Block" m_lane="Left" Distance="1"/></segment>
      </section>
      <section name="Beside" m_difficultyMax="10"><segment name="A-">
        <use template="track/rings" m_lane="Right" Distance="6" m_endPointOffset="-1.6 0 17.5"/>
        <obstacle m_type="Block" m_lane="Middle" Distance="14"/>
      </segment></section>
    </object>)xml");
    ExpectFaults({"the row of \"Late/A-\" at 2 ends too close to a wall",
                  "the row of \"Shut/A-\" at 2 ends too close to a wall",
                  "the row of \"Beside/A-\" at 6 leads into a wall"});
    for (const char* fine : {"the row of \"Open/", "the row of \"Slow/"})
        EXPECT_EQ(Faults().find(fine), std::string::npos) << fine;
}

TEST_F(TrackData, ReportsHazardsRightBehindAWallAndLongPauses) {
    Change("Track/Main/Jog", "", R"xml(<object>
      <section name="Trap" m_difficultyMax="10"><segment name="A-">
        <obstacle m_type="Block" m_placement="DoubleRight" m_lane="Middle" Distance="10"/>
        <obstacle m_type="Medium" m_lane="Left" Distance="15"/>
      </segment></section>
      <section name="Fair" m_difficultyMax="10"><segment name="A-">
        <obstacle m_type="Block" m_placement="DoubleRight" m_lane="Middle" Distance="10"/>
        <obstacle m_type="Medium" m_lane="Left" Distance="18"/>
        <obstacle m_type="Low" m_lane="Left" Distance="10"/>
      </segment></section>
      <section name="Dull" m_difficultyMax="10">
        <segment name="A-"/>
        <segment name="B-"><use template="track/power_up" m_lane="Left" Distance="2"/></segment>
        <segment name="C-"><use template="track/hoop" m_lane="Left" Distance="10"/></segment>
      </section>
      <section name="Busy" m_difficultyMax="10">
        <segment name="A-"><use template="track/rings" m_lane="Left" Distance="20"/></segment>
        <segment name="B-"/>
        <segment name="C-"><use template="track/hoop" m_lane="Left" Distance="10"/></segment>
      </section>
    </object>)xml");
    ExpectFaults({"the hazard of \"Trap/A-\" at 15 is too close behind the wall or mine in the next lane",
                  "nothing to do or to collect from \"Dull/A-\" at 0 to \"Dull/C-\" at 10"});
    for (const char* fine : {"\"Fair/", "\"Busy/"}) EXPECT_EQ(Faults().find(fine), std::string::npos) << fine;
}

TEST_F(TrackData, ReportsFaultsInRails) {
    Change("Track/Rails", "", R"xml(<object><section name="A" m_type="Rails" m_difficultyMax="10">
      <segment name="Low-" m_type="Rail"><obstacle m_type="Block" m_lane="Left"/></segment>
      <segment name="Bare-" m_type="Rail" Lanes="None, None, None"/>
    </section></object>)xml");
    Change("Track/Main/ToTheRails", "", R"xml(<object><section name="B" m_difficultyMax="10">
      <segment name="Late-"><use template="track/rails_spring" m_lane="Left" Distance="20"/></segment>
      <segment name="High-" m_type="Rail" Lanes="Straight 2, Straight, Straight"/>
      <segment name="Plain-"/>
      <segment name="Gap-" Lanes="Gap, Straight, Straight"/>
    </section><section name="C" m_difficultyMax="10">
      <segment name="Beside-"><piece m_lane="Left" m_isRail="true"/></segment>
      <segment name="Beam-"><obstacle m_type="Medium" m_lane="Right" Distance="10"/></segment>
      <segment name="Last-" m_type="Rail"/>
    </section></object>)xml");
    ExpectFaults({"\"A/Low-\" has a rail on the wrong level in the lane Left",
                  "Block of \"A/Low-\" is on a rail", "\"A/Bare-\" has no rail",
                  "\"B/High-\" has a rail on the wrong level in the lane Left",
                  "the spring of \"B\" must be in the first half", "\"B\" ends before the landing",
                  "\"B/Gap-\" is where a runner lands", "the rails of \"C/Beside-\" need another segment",
                  "the rails of \"C/Last-\" need another segment"});
    EXPECT_EQ(Faults().find("the rails of \"B/"), std::string::npos);
}

TEST_F(TrackData, ReportsAFaultUnderTheIncludedFileThatHasIt) {
    Change("Track/Main/Stroll", "\"Hurdle-02\"", "'Hurdle'");
    Change("Track/Main/Jog", "\"Slalom\"", "'FirstBeam'");
    Change("Track/Main/Storm", "", "<object>\n<section size='3'/></object>");
    Change("Track/Main/GroundRails", "", "<object><include File='Track/Main/Stroll'/></object>");
    Change("Track/Rails", "", "<object>\n\n<include File='Track/Nowhere'/></object>");
    ExpectFaults({"Track/Main/Stroll: \"FirstHurdle/Hurdle\" has no \"-\"",
                  "Track/Main/Jog: \"FirstBeam\" is used twice",
                  "Track/Main/Storm.xml:2: ", "Track/Main/GroundRails: \"include\" is not a section",
                  "Track/Main: has no ground rails", "Track/Rails.xml:3: there is no section file"});
}

TEST_F(TrackData, ReportsFaultsInJunctions) {
    Change("Track/Main/Jog", "</section>", "<use template='track/fork_left'/></section>");
    Change("Track/Junctions", "", R"xml(<object>
      <section name="Short"><use template="track/fork_left"/><segment name="A-"/></section>
      <section name="Wrong">
        <segment name="Turn-" Lanes="TurnLeft, Straight, Straight"/>
        <segment name="Blind-" m_type="ForkRight" Lanes="Straight, Straight, TurnRight" m_goingToTunnels="Middle"/>
      </section>
    </object>)xml");
    ExpectFaults({"has a fork, so it belongs", "has no split fork", "\"Short\" needs a fork with three",
                  "Left of \"Wrong/Turn-\" is no branch", "Middle of \"Wrong/Blind-\" is no branch",
                  "Right of \"Wrong/Blind-\" must be a TurnRight"});

    Change("Track/Junctions", "", R"xml(<object><section name="Open">
      <segment/><segment/><segment/><use template="track/fork_split"/><segment/>
    </section></object>)xml");
    ExpectFaults({"\"Open\" needs a splitter"});
}

TEST_F(TrackData, ReportsFaultsInBossSections) {
    Change("Track/Boss", "", R"xml(<object>
      <section name="Closed" m_difficultyMax="10">
        <segment name="Wall-01">
          <obstacle m_type="Block" m_placement="DoubleLeft" m_lane="Middle" Distance="28"/>
        </segment>
        <segment name="Mine-02"><use template="track/boss_mine" m_lane="Right" Distance="5"/></segment>
      </section>
      <section name="Open" m_difficultyMax="10">
        <segment name="Wall-01">
          <obstacle m_type="Block" m_placement="DoubleLeft" m_lane="Middle" Distance="28"/>
          <use template="track/boss_mine" m_type="Interactable" m_lane="Right" Distance="28"/>
        </segment>
        <segment name="Mine-02"><use template="track/boss_mine" m_lane="Right" Distance="10"/></segment>
      </section>
      <section name="Away" m_difficultyMax="10" m_isGroundRails="true">
        <segment name="Up-01"><use template="track/power_up" m_lane="Left"/></segment>
      </section>
      <section name="Lost" m_difficultyMax="10">
        <segment name="Nowhere-01"><use template="track/boss_mine"/></segment>
        <segment name="Gap-02" Lanes="Gap, Straight, Straight"><use template="track/boss_mine" m_lane="Left"/></segment>
      </section>
    </object>)xml");
    Change("Track/PellaEvent", "", R"xml(<object><section name="A" m_difficultyMax="10">
      <segment name="Mine-01"><use template="track/boss_mine" m_lane="Left"/></segment>
    </section></object>)xml");
    ExpectFaults({"of \"Closed/Wall-01\" at 28 leave no lane free", "\"Away\" has ground rails",
                  "\"power up\" of \"Away\" leads away", "\"Lost/Nowhere-01\" needs a lane",
                  "\"Lost/Gap-02\" needs a lane", "Track/PellaEvent: \"A\" has a boss mine",
                  "Track/PellaEvent: has no ground rails", "Track/PellaEvent: has no tunnel exit"});
    EXPECT_EQ(Faults().find("walls of \"Open/"), std::string::npos);
}

TEST_F(TrackData, ReportsFaultsInZones) {
    Change("Track/Junctions", "", "<object><section><segment/></section></object>");
    Change("zones/Common_data", "",
           "<object><obstacle name='Twin' m_type='DecorationNormalToRail' m_lane='Any'/></object>");
    Change("zones/Common_tracks_data", "</object>", "<piece name='Own' Path='0 0 0, 0 0 30'/></object>");
    Change("zones/Zone2_scenic_data", "", "<object><scenery name=' twin '/><piece name='Lost'/></object>");
    Change("zones/Zone2_tracks_data", "", R"xml(<object>
      <piece name="Bare" m_lane="Left"/>
      <piece name="Short" Path="0 0 1, 0 0 29"/>
      <piece name="Flat" m_type="Up" Path="0 0 0, 0 0 30"/>
      <piece name="Holed" Path="0 0 0, 0 0 12 Gap, 0 0 18, 0 0 30"/>
      <piece name="Early" m_type="Gap" Path="0 0 0, 0 0 6 Gap, 0 0 18, 0 0 30"/>
      <piece name="Late" m_type="Gap" Path="0 0 0, 0 0 12, 0 0 14 Gap, 0 0 30"/>
    </object>)xml");
    Change("zones/Zone2_data", "", R"xml(<object>
      <obstacle name="Ghost" m_type="Low"/>
      <obstacle name="Wall" m_type="Block"><BoxCollider center="0 1 0"/><ObstacleCollision/></obstacle>
      <obstacle name="Bar" m_type="High"><object name="hardcolliders"><BoxCollider center="0 1 0"/></object></obstacle>
    </object>)xml");
    ExpectFaults({"Zone2: the name \" twin \" is used twice",
                  "\"Lost\" is never loaded",
                  "\"Own\" belongs in a zone's file",
                  "\"Bare\" has no path",
                  "\"Bare\" has no model",
                  "\"Short\" must begin",
                  "\"Short\" must end",
                  "\"Flat\" must end at \"0 4 30\"",
                  "\"Holed\" has a gap",
                  "the gap of \"Early\"",
                  "the gap of \"Late\"",
                  "Zone2: has no piece Straight for the lane Middle",
                  "zones/Zone2_data: has no sky",
                  "has no lighting",
                  "has no music",
                  "\"Ghost\" has no collider",
                  "a collider of \"Wall\"",
                  "a collider of \"Bar\"",
                  "\"Wall\" is too high",
                  "\"Bar\" is too low",
                  "Zone1: has no obstacle DecorationRailToNormal",
                  "Zone2: needs at least 1 scenery model(s) of the type Start",
                  "Zone2: needs at least 2 scenery model(s) of the type Straight",
                  "Zone2: needs at least 1 scenery model(s) of the type Fork"});
}

} // namespace
