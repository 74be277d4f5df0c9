#pragma once

#include "shell/flow/GameFlow.h"
#include "ui/pages/MenuPage.h"

namespace Zephrun {

class CharacterSlotSpecificContent;

// The menu page from which every ordinary run starts.
class LandingPage : public MenuPage {
    REFLECTED
public:
    void Show(const Value& parameters) override;
    void Hide() override;

    void StartGame() { Start(RunType::FreeRun); }
    void StartMission() { Start(RunType::Mission); }

protected:
    void OnCreate() override;

private:
    void RefreshCharacters();
    static void Start(RunType run);

    std::vector<Ref<CharacterSlotSpecificContent>> m_characterSlots; // left, centre, right
    bool m_useAlternateStartButtons = false;
    Ref<Object> m_standardStartButtons;
    Ref<Object> m_alternateStartButtons;
};

} // namespace Zephrun
