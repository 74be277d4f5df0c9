#pragma once

#include "ui/binding/PropertyReference.h"

namespace platform {
class Button;
}

namespace Zephrun {

// Tells the team builder which runner the player tapped on the landing page, and shows the number of new
// events on a badge.
class LandingScreen : public Component {
    REFLECTED
public:
    void OnCharacterLeftClicked();
    void OnCharacterCentreClicked();
    void OnCharacterRightClicked();
    void RefreshEventsNotification();

protected:
    void OnCreate() override;
    void OnStart() override;

private:
    void Event_EventDefinitionsUpdated() { RefreshEventsNotification(); }

    Ref<Button> m_characterSelectLeft;
    Ref<Button> m_characterSelectCentre;
    Ref<Button> m_characterSelectRight;
    PropertyReference m_eventNotification;
    PropertyReference m_eventCount;
};

} // namespace Zephrun
