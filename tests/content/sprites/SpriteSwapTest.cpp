#include "tests/SwapTest.h"

#include "content/abilities/Magnetizer.h"
#include "profile/SpriteInventory.h"

namespace {

using namespace Zephrun;

class SpritesInASwap : public SwapTest {};

TEST_F(SpritesInASwap, TheyMoveToTheNewRunnerAndStayLitOnlyForARunnerWhoStays) {
    PrepareTeam(Fenlo, Velko, Brakka);
    const auto sprite = EquipSprite("cling", SpriteType::Consumable);
    StartRun();
    for (const auto& [lane, runner] : {std::pair{0, Fenlo}, {1, Fenlo}, {2, Brakka}}) {
        SCOPED_TRACE(lane);
        EnterTunnel();
        Runner().SetMagnetMode(true, MagneticObject::All);
        Choose(lane);
        const auto isAstray = [&] {
            return glm::distance(sprite->InGameInstance()->Position(),
                                 Runner().SpriteTargetRight()->Position()) > 0.001f;
        };
        int framesAstray = 0;
        RunUntil([&] {
            framesAstray += IsCameraOn() && isAstray();
            return TheTeam().TeamSwapState() == SwapState::None;
        });
        EXPECT_LE(framesAstray, 2) << "the switch page covers only the hand-over";
        LeaveTunnel();
        EXPECT_EQ(Runner().GetCharacterType(), runner);
        EXPECT_FALSE(isAstray());
        EXPECT_EQ(Runner().IsInMagnetMode(), lane == 1);
        EXPECT_EQ(sprite->IsActive(), lane == 1);
    }
}

} // namespace
