#include "screens/ladder/ProgressLadderDisplayItem.h"

#include "platform/data/SceneReader.h"
#include "platform/interface/Image.h"
#include "platform/interface/InterfaceModule.h"
#include "platform/interface/Text.h"
#include "profile/ladder/ProgressLadderManager.h"
#include "tests/TestFolder.h"
#include "tests/platform/EngineTest.h"

#include <fstream>

namespace {

using namespace Zephrun;
using enum ProgressLadderManager::RewardType;

constexpr std::string_view layout = R"(
<group name="row" rect="fill">
  <ProgressLadderDisplayItem m_rewardSlot_prefabs="multiplier, box" m_rewardContainer="rewards" m_experienceSlider="bar"
      m_levelNumberText="number" m_xpRequiredText="xp" m_keyImage_Character="runner" m_keyImage_Feature="feature"
      m_LevelAchievedAssets="reached" m_LevelNotAchievedAssets="closed"/>
  <group name="multiplier"><ProgressLadderDisplayRewardSlot m_rewardType="MultiplierUpgrade" m_text="value"/><text name="value"/></group>
  <group name="box"><ProgressLadderDisplayRewardSlot m_rewardType="PrizeBox" m_text="value"/><text name="value"/></group>
  <group name="rewards"/><image name="bar"/><text name="number"/><text name="xp"/>
  <image name="runner" active="false"/><image name="feature" active="false"/><group name="reached"/><group name="closed"/>
</group>)";

class LadderRow : public EngineTest {
protected:
    LadderRow() {
        m_engine.AddModule<InterfaceModule>();
        std::ofstream(m_folder / "row.xml") << layout;
    }

    ProgressLadderDisplayItem& MakeRow(const ProgressLadderItem& level, int xp) {
        m_row = &SceneReader::ReadObject(m_folder / "row.xml", *Object::Make("any").InScene());
        auto& row = *m_row->Get<ProgressLadderDisplayItem>();
        row.Setup(4, level, xp, 1);
        return row;
    }
    Object& Part(std::string_view name) { return *m_row->FindDescendant(name); }
    float Bar() { return Part("bar").Get<Image>()->fillAmount; }

    const TestFolder m_folder;
    Ref<Object> m_row;
};

TEST_F(LadderRow, FillsBetweenTheBoundsOfItsLevel) {
    struct Case {
        int Xp;
        ProgressLadderElementState State;
        float Bar;
    };
    using enum ProgressLadderElementState;
    const ProgressLadderItem middle{.m_xpThreshold = 60, .m_levelXpMin = 100, .m_levelXpMax = 200};
    for (const auto& [xp, state, bar] :
         {Case{99, NotStarted, 0}, {100, Active, 0}, {150, Active, 0.5f}, {200, Complete, 1}}) {
        EXPECT_EQ(MakeRow(middle, xp).DisplayState(), state) << xp;
        EXPECT_EQ(Bar(), bar) << xp;
        EXPECT_EQ(Part("reached").IsActive(), state != NotStarted) << xp;
        EXPECT_NE(Part("closed").IsActive(), Part("reached").IsActive()) << xp;
    }
    EXPECT_EQ(Part("number").Get<Text>()->text, "5");
    EXPECT_EQ(Part("xp").Get<Text>()->text, "100");

    const ProgressLadderItem end{.m_levelXpMin = 900, .m_levelXpMax = 900};
    EXPECT_EQ(MakeRow(end, 899).DisplayState(), NotStarted);
    EXPECT_EQ(Bar(), 0);
    EXPECT_EQ(MakeRow(end, 900).DisplayState(), Complete);
    EXPECT_EQ(Bar(), 1);
}

TEST_F(LadderRow, ShowsTheFirstTwoRewardsUnlessTheyWerePaidBefore) {
    const ProgressLadderReward multiplier{.m_rewardType = MultiplierUpgrade, .m_text = "x2"};
    const ProgressLadderReward box{.m_rewardType = PrizeBox, .m_text = "box"};
    const ProgressLadderReward paid{
        .m_rewardType = PrizeBox, .m_text = "paid", .m_disabledByMigration = true};
    const ProgressLadderReward runner{.m_rewardType = CharacterAvailability, .m_text = "runner"};
    const ProgressLadderReward feature{.m_rewardType = Feature, .m_text = "feature"};
    struct Case {
        std::vector<ProgressLadderReward> Rewards;
        std::string Shown;
    };
    for (const auto& [rewards, expected] : {Case{{}, ""},
                                            {{multiplier, box, box}, "x2 box "},
                                            {{paid, multiplier, box}, "x2 "},
                                            {{runner, box}, "box runner"},
                                            {{feature, runner}, "runner"},
                                            {{runner, feature}, "feature"}}) {
        const ProgressLadderItem level{.m_levelXpMax = 100, .m_levelRewardList = rewards};
        MakeRow(level, 0);
        std::string shown;
        for (const auto& slot : Part("rewards").Children())
            shown += slot->FindDescendant("value")->Get<Text>()->text + " ";
        for (const char* image : {"runner", "feature"}) {
            if (Part(image).IsActive()) shown += image;
        }
        EXPECT_EQ(shown, expected);
    }
}

} // namespace
