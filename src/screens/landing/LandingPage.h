#pragma once

#include "shell/flow/GameFlow.h"
#include "ui/pages/MenuPage.h"

namespace Zephrun {

// The menu page from which every ordinary run starts.
class LandingPage : public MenuPage {
    REFLECTED
public:
    void Show(const Value& parameters) override;
    void Hide() override;

    void StartGame() { Start(RunType::FreeRun); }
    void StartMission() { Start(RunType::Mission); }

private:
    void RefreshCharacters();
    static void Start(RunType run);

    bool m_useAlternateStartButtons = false;
    Ref<Object> m_standardStartButtons;
    Ref<Object> m_alternateStartButtons;
};

} // namespace Zephrun
