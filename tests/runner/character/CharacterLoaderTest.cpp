/*
 * Loads line-ups and checks which characters exist afterwards, in which lane, and whether their
 * instances were kept or replaced. Load puts every character in the scene, inactive ones included,
 * into one string by lane, so a leftover of an earlier line-up shows as an extra name. Broken data
 * put in place before the start drives the fallbacks for a character that cannot be loaded.
 */
#include "runner/character/CharacterLoader.h"

#include "core/events/PQEventDispatch.h"
#include "platform/objects/Scene.h"
#include "profile/PlayerStateWriter.h"
#include "runner/character/TeamSwapCharacterInformation.h"
#include "tests/RunTest.h"
#include "tests/track/AuthoredObject.h"

namespace {

using namespace Zephrun;

class CharacterLoading : public RunTest {
protected:
    using Type = CharacterDefines::Type;
    using enum CharacterDefines::Type;

    static void SetTeam(const CharacterLoader::LineUp& team) {
        // SetRegularCharacterLineUp is given no team, so the slots have to be in the player state
        // before it is called.
        NonCriticalPlayerStateWriter().PlayerState.SetCharacterSlots(team);
        CharacterLoader::SetRegularCharacterLineUp();
    }
    // Returns the names of all characters that exist afterwards, by lane.
    std::string Load() {
        CharacterLoader::Instance()->PerformCharacterLoading();
        RunFrame();
        // Names that share a lane are joined, and a fourth entry is appended to the third without
        // a bar. A lone Pella in the middle therefore gives exactly "|Pella|", and any stray
        // character changes the text.
        std::array<std::string, 4> lanes;
        for (const Character* character : Scenes::FindAll<Character>(Object::Include::Inactive))
            lanes[static_cast<std::size_t>(Team::Instance()->getStartLane(*character))] += character->Name();
        return lanes[0] + "|" + lanes[1] + "|" + lanes[2] + lanes[3];
    }
};

TEST_F(CharacterLoading, ANewProfileGetsVelkoAndEveryCharacterLoadsWithItsInformation) {
    Start();
    CharacterLoader::SetupDefault();
    EXPECT_EQ(Load(), "|Velko|");
    for (const Type type : {Fenlo, Brakka, Pella, Wyndie, Umbrik, Crocan}) {
        SetTeam({None, type, None});
        EXPECT_EQ(Load(), "|" + std::string(EnumName(type)) + "|");
        EXPECT_EQ(Runner().GetCharacterType(), type);
        const auto& shown = Object::Make("page").Add<TeamSwapCharacterInformation>();
        EXPECT_EQ(shown.Character(), type);
        // Catches information that falls back to Velko's although another character is loaded.
        EXPECT_NE(shown.Name(), CharacterDefines::GetLocalisedName(Velko));
    }
    EXPECT_TRUE(Runner().Owner().FindChild("CameraDummy")) << "the follow target outlives its characters";

    const Object& teamBuilder =
        InstantiateXml("<object><TeamSwapCharacterInformation m_usedInGame='false'/></object>");
    EXPECT_FALSE(teamBuilder.Get<TeamSwapCharacterInformation>()->m_usedInGame);
}

TEST_F(CharacterLoading, OnlyAFixedLineUpReusesItsCharacters) {
    Start();
    CharacterLoader::SetSpecialCharacterLineUp({Fenlo, Pella, Brakka});
    EXPECT_EQ(Load(), "Fenlo side runner|Pella|Brakka side runner");
    EXPECT_EQ(CharacterLoader::Instance()->LoadedTeamSize(), 3);
    // The reference follows the instance: an equal address after the second fixed line-up proves
    // reuse, and it turns false once the character is destroyed. The regular line-up does destroy
    // it, although Pella takes the middle again.
    const Ref<Character> first = &Runner();
    CharacterLoader::SetSpecialCharacterLineUp({Velko, Pella, None});
    EXPECT_EQ(Load(), "Velko side runner|Pella|");
    EXPECT_EQ(&Runner(), first.Get());

    SetTeam({None, Pella, None});
    EXPECT_EQ(Load(), "|Pella|") << "the member of an emptied slot is destroyed too";
    EXPECT_FALSE(first);
}

TEST_F(CharacterLoading, TheSelectedLaneGetsTheFullModelAndTheOthersHibernate) {
    SetRoad(PlainRoad);
    Start();
    SetTeam({Fenlo, Velko, Brakka});
    StartRun();
    // The second pass repeats the checks after a death and a restart without loading, so
    // hibernation and colliders must hold for reused instances too.
    for (int run = 0; run < 2; ++run) {
        for (const Character* character : Scenes::FindAll<Character>()) {
            EXPECT_EQ(character->Hibernate(), character != &Runner());
            const CapsuleCollider* collider = character->Get<CapsuleCollider>();
            // A side runner passes with no collider or with a disabled one.
            EXPECT_EQ(collider && collider->IsEnabled(), character == &Runner()) << run;
        }
        Runner().KillPlayer();
        PQEventDispatch::GenerateEvent(EventNames::StartRunning); // with the same instances
        RunFrame();
    }

    // Index 2 is the right lane, so Brakka now gets the full model and Velko becomes a side
    // runner.
    Team::Instance()->laneSelection = 2;
    EXPECT_EQ(Load(), "Fenlo side runner|Velko side runner|Brakka");
}

TEST_F(CharacterLoading, AMissingCharacterIsReportedOnceAndVelkoRuns) {
    ReplaceData(CharacterLoader::ResourcePath(Wyndie) + "_SideRunner.xml", "<broken");
    Start();
    CharacterLoader::SetSpecialCharacterLineUp({None, Type{9}, None});
    // The middle lane must always have a runner, so Velko fills it both for a type that cannot be
    // loaded and, below, for an empty slot. Each costs exactly one error.
    EXPECT_EQ(Load(), "|Velko|");
    EXPECT_EQ(TakeErrors().size(), 1u);

    SetTeam({Fenlo, None, None});
    EXPECT_EQ(Load(), "Fenlo side runner|Velko|");
    EXPECT_EQ(TakeErrors().size(), 1u);

    SetTeam({Wyndie, Fenlo, None});
    // A side runner that fails to load leaves its lane empty; no substitute steps in.
    EXPECT_EQ(Load(), "|Fenlo|");
    EXPECT_NE(TakeErrors().back().find("Wyndie"), std::string::npos);
}

TEST_F(CharacterLoading, FenloRunsIfVelkoIsMissing) {
    ReplaceData(CharacterLoader::ResourcePath(Velko) + ".xml", "<broken");
    Start();
    EXPECT_EQ(Load(), "|Fenlo|");
    EXPECT_NE(TakeErrors().back().find("Velko"), std::string::npos);
}

} // namespace
