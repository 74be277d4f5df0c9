#include "tests/RunTest.h"

#include "content/sprites/SpriteColourModifier.h"
#include "platform/particles/ParticleSystem.h"
#include "profile/SpriteInventory.h"
#include "tests/SoundLog.h"

namespace {

using namespace Zephrun;

using Lanterns = RunTest;

// The paper is one particle, so it would flicker or vanish if it were not replaced at once.
TEST_F(Lanterns, ALitLanternStaysWholeAndChimesOnlyOnce) {
    SetRoad(PlainRoad);
    Start();
    const auto sprite = EquipSprite("penny", SpriteType::Durable, 10);
    SoundLog sounds;
    StartRun();

    const Object& look = *sprite->InGameInstance()->FindDescendant("adult");
    const ParticleSystem& paper = *look.Get<ParticleSystem>();
    look.Get<SpriteColourModifier>()->ApplyParticleSystemColour();
    ASSERT_EQ(paper.ParticleCount(), 0);
    for (int frame = 0; frame < (paper.lifetime.High + 0.5f) * 60; ++frame) {
        RunFrame();
        ASSERT_EQ(paper.ParticleCount(), 1) << "in frame " << frame;
    }
    EXPECT_EQ(sounds.Take("sounds/run/lantern_"), SoundLog::Names{"lit"});
}

} // namespace
