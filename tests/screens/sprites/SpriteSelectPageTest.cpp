#include "screens/sprites/SpriteSelectPage.h"

#include "content/sprites/DurableSpriteInstance.h"
#include "content/sprites/SpriteDatabase.h"
#include "platform/window/Screen.h"
#include "profile/PlayerStateWriter.h"
#include "profile/SpriteInventory.h"
#include "tests/GameTest.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/stacks/MenuSystem.h"

namespace {

using namespace Zephrun;

class SpritePage : public GameTest {
protected:
    static constexpr auto Durable = SpriteType::Durable;
    static constexpr auto Consumable = SpriteType::Consumable;

    SpritePage() { Start(); }

    SpriteSelectPage& Page() const { return *SpriteSelectPage::Instance(); }
    void TapAndWait(std::string_view name) {
        Tap(name);
        WaitForPages();
    }
    void OpenPage() {
        if (IsVisible("start") && !IsVisible("sprites")) TapAndWait("start");
        TapAndWait("sprites");
        RunFor(0.5);
    }
    static void Give(std::string_view name, SpriteType type = Durable, int level = 0) {
        PlayerStateWriter writer("Giving the test's sprite");
        SpriteInventory::Add(SpriteInventory::CreateSpriteInstance(SpriteDefinition::Create(type, name), level),
                             writer);
        writer.Dispose();
    }
    static void GiveRings(int gold, int korrin) {
        PlayerStateWriter writer("Giving the test's rings");
        writer.PlayerState.AddRings(gold);
        writer.PlayerState.AddFreeKorrinRings(korrin);
        writer.Dispose();
    }
};

TEST_F(SpritePage, Look) {
    OpenPage();
    Photograph("build/sprites_empty.png");
    Back();
    WaitForPages();
    GiveRings(12000, 500);
    {
        PlayerStateWriter writer("slots");
        writer.PlayerState.SetSpriteSlotUnlocked(0, true);
        writer.Dispose();
    }
    EquipSprite("penny", Durable, 3);
    EquipSprite("loop", Durable, 7);
    Give("penny", Durable, 1);
    Give("cling", Durable, 4);
    Give("nova", Durable, 12);
    Give("echo", Consumable);
    Give("tug", Consumable);
    OpenPage();
    Photograph("build/sprites_some.png");
    Page().OnInteractionButton(2);
    RunFor(0.5);
    Photograph("build/sprites_evolvable.png");
    Tap("evolve");
    RunFor(0.5);
    Photograph("build/sprites_evolve.png");
    Page().OnInteractionButton(0);
    RunFor(0.5);
    Photograph("build/sprites_evolve2.png");
    Tap("cancelEvolve");
    Page().OnInteractionButton(0);
    RunFor(0.5);
    Photograph("build/sprites_once.png");
    platform::Screen::Set({1600, 900});
    RunFor(0.5);
    Photograph("build/sprites_wide.png");
}

} // namespace
