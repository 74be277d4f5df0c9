#pragma once

#include "shell/flow/GameFlow.h"
#include "ui/pages/MenuPage.h"

namespace Zephrun {

class CharacterSlotSpecificContent;
class PlayerState;
class SpriteSlotImageSelector;

// The menu page from which every ordinary run starts.
class LandingPage : public MenuPage {
    REFLECTED
public:
    void Show(const Value& parameters) override;

    void StartGame() { Start(RunType::FreeRun); }
    void StartMission() { Start(RunType::Mission); }

protected:
    void OnCreate() override;
    void OnStart() override;

private:
    void Event_PlayerStateLoadComplete(const PlayerState& profile);

    void FindSpriteSlots();
    void RefreshCharacters();
    void SetupSpriteSlots();
    static void SetupSprite(SpriteSlotImageSelector& widget, int32_t slot);
    static void Start(RunType run);

    std::vector<Ref<SpriteSlotImageSelector>> m_spriteSlots;
    std::vector<Ref<CharacterSlotSpecificContent>> m_characterSlots; // left, centre, right
    bool m_useAlternateStartButtons = false;
    Ref<Object> m_standardStartButtons;
    Ref<Object> m_alternateStartButtons;
};

} // namespace Zephrun
