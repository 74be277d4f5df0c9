#include "screens/landing/LandingScreen.h"

#include "core/events/PQEventDispatch.h"
#include "platform/interface/Button.h"
#include "platform/text/Format.h"
#include "screens/team/CharacterSelectPage.h"
#include "store/events/EventsController.h"

namespace Zephrun {

DESCRIBE(LandingScreen, Component, RefreshEventsNotification, Event_EventDefinitionsUpdated,
         m_characterSelectLeft, m_characterSelectCentre, m_characterSelectRight, m_eventNotification,
         m_eventCount)

void LandingScreen::OnCreate() {
    if (m_characterSelectLeft)
        m_characterSelectLeft->onClick.Add(this, &LandingScreen::OnCharacterLeftClicked);
    if (m_characterSelectCentre)
        m_characterSelectCentre->onClick.Add(this, &LandingScreen::OnCharacterCentreClicked);
    if (m_characterSelectRight)
        m_characterSelectRight->onClick.Add(this, &LandingScreen::OnCharacterRightClicked);
}

void LandingScreen::OnStart() {
    // After the controller, which counts the new events.
    PQEventDispatch::RegisterInterest(EventNames::EventDefinitionsUpdated, this,
                                      PQEventDispatch::Priority::Lowest);
}

void LandingScreen::OnCharacterLeftClicked() {
    CharacterSelectPage::SetScreenSelectMode(CharacterSelectPage::SelectMode::CharacterLeft);
}
void LandingScreen::OnCharacterCentreClicked() {
    CharacterSelectPage::SetScreenSelectMode(CharacterSelectPage::SelectMode::CharacterCentre);
}
void LandingScreen::OnCharacterRightClicked() {
    CharacterSelectPage::SetScreenSelectMode(CharacterSelectPage::SelectMode::CharacterRight);
}

void LandingScreen::RefreshEventsNotification() {
    const int32_t count = EventsController::GetNewEventCount();
    m_eventNotification.Set(count > 0);
    if (count > 0) m_eventCount.Set(ToText(count));
}

} // namespace Zephrun
