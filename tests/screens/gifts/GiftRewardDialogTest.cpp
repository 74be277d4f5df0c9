#include "publisher/gifts/GiftCodeRecords.h"
#include "tests/GameTest.h"
#include "ui/stacks/DialogSystem.h"

namespace {

using namespace Zephrun;

using GiftReward = GameTest;

TEST_F(GiftReward, ListsTheRewardsThatCanBeGranted) {
    Start();
    const GiftCodeActivityCallbackClassList rewards{{{"1", "500", "LABEL_GOLD_RINGS"},
                                                     {"0", "1", "LABEL_XP"},
                                                     {"12", "20", "LABEL_KRR"},
                                                     {"junk", "1", "LABEL_XP"},
                                                     {"3", "2", "LABEL_GOLD_PRIZE"}}};
    DialogSystem::Instance()->ShowPage(DialogPageIdentifier::zn_gift_reward, Value::Of(rewards));
    WaitForPages();
    EXPECT_EQ(ScreenText(), "开始|金环<color=#FFFFFF>x500</color>\n珂琳环<color=#FFFFFF>x20</color>\n"
                            "黄金礼盒<color=#FFFFFF>x2</color>|好的|兑换成功！|");
    TapAndWait("close");
    EXPECT_TRUE(DialogSystem::Instance()->Empty());
}

} // namespace
