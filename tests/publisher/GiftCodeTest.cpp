#include "platform/crypto/Base64.h"
#include "platform/files/Files.h"
#include "platform/json/JsonTree.h"
#include "platform/text/Format.h"
#include "profile/PlayerState.h"
#include "profile/PlayerStateManager.h"
#include "profile/SpriteInventory.h"
#include "publisher/gifts/GiftCodeRewards.h"
#include "publisher/gifts/MarovoCenterFun.h"
#include "publisher/gifts/ZNHttpRequestUtil.h"
#include "publisher/session/MarovoSDKUtil.h"
#include "tests/GameTest.h"

#include <thread>

namespace Zephrun {
namespace {

TEST(MarovoCenterFun, SignsTheSortedMembersLikeOpenSsl) {
    const std::string text = MarovoCenterFun::SignSplicing(
        R"({"gift_code":"A&B=C","app_id":7,"":"x","sign":"y","sign_type":"z","signature":""})");
    EXPECT_EQ(text, "app_id=7&gift_code=A&B=C&signature=");

    const TestFolder folder;
    const std::string input = folder / "text", output = folder / "digest";
    Files::WriteWhole(input, text);
    ASSERT_EQ(std::system(("openssl dgst -sha1 -hmac key8 -binary -out " + output + " " + input).c_str()), 0);
    EXPECT_EQ(MarovoCenterFun::Sign(text, "key8"), ToBase64(Files::ReadText(output).value()));
}

class GiftCodes : public GameTest {
protected:
    GiftCodes() { SetSetting("standInServer.content", "standins/server.xml"); }

    // Returns what the callback receives, as "success" or "failure", for each of these calls.
    std::string Redeem(const std::string& code, int calls = 1) {
        // Without a connection, more calls follow after this function has returned.
        const auto told = std::make_shared<std::string>();
        ZNHttpRequestUtil::Instance().RequestGiftCodeVerifyNew(
            code, [this, told](bool isSuccess, const std::string& answer) {
                *told += isSuccess ? "success " : "failure ";
                m_answer = answer;
            });
        RunUntil([&] {
            std::this_thread::sleep_for(std::chrono::milliseconds(1)); // the answer takes real time
            return std::ranges::count(*told, ' ') == calls;
        });
        return *told;
    }

    std::string m_answer;
};

TEST_F(GiftCodes, EachCodeIsRewardedOnceHoweverOftenItsAnswerArrives) {
    Start();
    EXPECT_EQ(Redeem("LANTERN"), "success ");
    const std::string answer = m_answer;
    EXPECT_EQ(Redeem("lantern"), "success ") << "the first answer may have been lost";
    EXPECT_EQ(m_answer, answer);
    const int rings = PlayerState::Instance()->Rings;
    for (const bool isFirst : {true, false}) {
        auto rewards = ZNHttpRequestUtil::GetGiftCodeActivityReward(answer, "data");
        ASSERT_TRUE(rewards && rewards->size() == 2);
        EXPECT_EQ(GiftCodeRewards::Grant(*rewards, JsonTree::Parse(answer)->Text("receipt")), isFirst);
        EXPECT_EQ(PlayerState::Instance()->Rings, rings + 500);
    }
    RunUntil([] { return !PlayerStateManager::Instance()->HasTransactionsPending(); });
    for (const char* refused : {"LANTERN", "lantern", "no such code"}) {
        EXPECT_EQ(Redeem(refused), "failure ");
        EXPECT_NE(JsonTree::Parse(m_answer).value_or(JsonTree()).Text("message"), "");
    }
    SetSetting("giftCodes.address", "http://127.0.0.1");
    EXPECT_EQ(Redeem("SPRITE"), "failure ") << "the address is not https";
    EXPECT_EQ(TakeErrors().size(), 1);
}

TEST_F(GiftCodes, ARequestWithoutConnectionIsTriedThreeTimes) {
    Start();
    SetSetting("giftCodes.address", "https://127.0.0.1:1");
    EXPECT_EQ(Redeem("SPRITE", 3), "failure failure failure ");
}

TEST_F(GiftCodes, EveryItemGrantsItsReward) {
    Start();
    const int rings = PlayerState::Instance()->Rings;
    std::vector<GiftCodeActivityRewardClass> rewards{
        {"1", "500", ""}, {"0", "5", ""}, {"1", "-5", ""}, {"1", "99999999999", ""}, {"20", "1", ""}};
    GiftCodeRewards::Grant(rewards);
    EXPECT_EQ(PlayerState::Instance()->Rings, rings + 500);
    EXPECT_EQ(rewards.size(), 2) << "only what was granted, or has no item";
    EXPECT_EQ(rewards[0].name, "LABEL_RINGS");
    EXPECT_EQ(TakeErrors().size(), 3);

    for (int item = 3; item <= 19; ++item) {
        const int before = SpriteInventory::GetNumSprites();
        rewards = {{ToText(item), "2", ""}};
        GiftCodeRewards::Grant(rewards);
        EXPECT_EQ(SpriteInventory::GetNumSprites(), before + 2) << item;
    }

    // A mistake of the service must not stop the game.
    const int before = SpriteInventory::GetNumSprites();
    rewards.assign(100'000, {"3", "600", ""});
    GiftCodeRewards::Grant(rewards);
    EXPECT_EQ(SpriteInventory::GetNumSprites(), before + 600);
    EXPECT_EQ(TakeErrors().size(), 100) << "99 rewards and the length of the list";
}

} // namespace
} // namespace Zephrun
