#include "content/sprites/SpriteInstance.h"
#include "platform/interface/Image.h"
#include "platform/text/Format.h"
#include "profile/PlayerStateWriter.h"
#include "profile/ladder/ProgressLadderManager.h"
#include "screens/sprites/DialogSpriteInventory.h"
#include "tests/GameTest.h"
#include "ui/dialogs/SpriteEvolveDialog.h"
#include "ui/stacks/DialogSystem.h"

namespace {

using namespace Zephrun;

class SpriteDialogs : public GameTest {
protected:
    SpriteDialogs() { Start(); }

    static std::shared_ptr<Picture> ShownPicture() {
        return DialogSystem::Instance()
            ->CurrentPage()
            ->Owner()
            .FindDescendant("lantern")
            ->Get<Image>()
            ->sprite;
    }
};

TEST_F(SpriteDialogs, EachFaceAsksItsQuestionAndConfirmsOnce) {
    using enum DialogSpriteInventory::Mode;
    DialogSpriteInventory::DisplayProperties durable;
    durable.m_displayMode = SpriteConfirmation;
    durable.m_price = durable.m_salePrice = 1200;
    durable.m_level = 8;
    durable.m_name = "Penny";
    durable.m_ability = "More rings";
    durable.m_image = EquipSprite("penny")->DisplayImage();
    DialogSpriteInventory::DisplayProperties consumable = durable;
    consumable.m_level = 0;
    DialogSpriteInventory::DisplayProperties row;
    row.m_displayMode = RowConfirmation;
    row.m_row = 2;

    struct Face {
        DialogSpriteInventory::DisplayProperties Properties;
        const char* Button;
        const char* Texts;
    };
    for (Face& face : std::vector<Face>{
             {durable, "sell", "换金环|等级|8|1,200|Penny|More rings|用这盏灯灵换1,200个金环？|取消|换金环|"},
             {consumable, "sell",
              "换金环|单次|1,200|Penny|More rings|用这盏灯灵换1,200个金环？|取消|换金环|"},
             {{}, "buySlot", "解锁灯灵位|多带一盏灯灵，多一份力量！|取消|40|"},
             {row, "buyRow", "再加一排灯灵架|确定购买吗？|取消|10|"}}) {
        int confirmations = 0;
        face.Properties.m_confirmationCallback = [&] { ++confirmations; };
        DialogSpriteInventoryHelper::OpenDialogSpriteInventory(face.Properties);
        WaitForPages();
        EXPECT_EQ(ScreenText(), std::string("开始|") + face.Texts);
        EXPECT_EQ(ShownPicture(), face.Properties.m_image);
        Tap(face.Button);
        Tap(face.Button);
        EXPECT_EQ(confirmations, 1);

        Tap("cancel"); // closing the dialog is the callback's business
        WaitForPages();
        EXPECT_EQ(ScreenText(), "开始|");
        EXPECT_EQ(confirmations, 1);
    }
}

TEST_F(SpriteDialogs, AnEvolutionIsCelebratedUntilThePlayerConfirms) {
    SpriteEvolveDialog::DialogProperties evolution;
    evolution.m_level = 6;
    evolution.m_name = "Penny";
    evolution.m_ability = "More rings";
    evolution.m_xpReward = 1500;
    evolution.m_image = EquipSprite("penny", SpriteType::Durable, 5)->DisplayImage();
    // At the end of the ladder, the XP is no reward.
    for (const auto& [shownXP, reward] :
         {std::pair(0, "经验|1,500|"), {ProgressLadderManager::GetMaxXP(), ""}}) {
        PlayerStateWriter writer("Test");
        writer.PlayerState.SetProgressLadderAnimatedXPAmount(shownXP);
        writer.Dispose();
        DialogSystem::Instance()->EnqueuePage(DialogPageIdentifier::sprite_evolve_results,
                                              Value::Of(evolution));
        WaitForPages();
        EXPECT_EQ(ShownPicture(), evolution.m_image);
        RunFor(1); // the reward counts up
        EXPECT_EQ(ScreenText(), Format("开始|Penny进化了！|等级|6|{0}More rings|好的|", reward));
        Tap("close");
        WaitForPages();
        EXPECT_EQ(ScreenText(), "开始|");
    }
}

} // namespace
