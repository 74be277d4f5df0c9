#include "screens/landing/LandingPage.h"

#include "platform/objects/Object.h"
#include "ui/stacks/MenuSystem.h"
#include "ui/stacks/OverlaySystem.h"

namespace Zephrun {

DESCRIBE(LandingPage, MenuPage, StartGame, StartMission, m_useAlternateStartButtons, m_standardStartButtons,
         m_alternateStartButtons)

void LandingPage::Show(const Value& parameters) {
    MenuPage::Show(parameters);
    if (m_standardStartButtons) m_standardStartButtons->SetActive(!m_useAlternateStartButtons);
    if (m_alternateStartButtons) m_alternateStartButtons->SetActive(m_useAlternateStartButtons);
}

void LandingPage::Hide() {
    MenuPage::Hide();
    // Everywhere else the menu bar stays.
    if (MenuSystem::Instance()->NextPageID() == MenuPageIdentifier::splash)
        OverlaySystem::Instance()->HidePage(OverlayPageIdentifier::info);
}

void LandingPage::Start(RunType run) {
    if (GameFlow* flow = GameFlow::Instance()) flow->GameStartSelected(run, nullptr);
}

} // namespace Zephrun
