/*
 * Keeps at most one of two background objects active, by sending a pair of flags through
 * SetActive(). The public setters choose one of them, and the two run events, registered from
 * OnStart() to OnDestroy(), override that choice.
 */
#include "ui/scene/GuiBackgroundManager.h"

#include "core/events/PQEventDispatch.h"

namespace Zephrun {

DESCRIBE(GuiBackgroundManager, MonoSingleton<GuiBackgroundManager>, SetUIBackgroundToDefault,
         SetUIBackgroundToDark, Event_StartRunning, Event_EndRunning, m_defaultBackground, m_darkbackground)

void GuiBackgroundManager::OnStart() {
    MonoSingleton::OnStart();
    PQEventDispatch::RegisterInterest(EventNames::StartRunning, this);
    PQEventDispatch::RegisterInterest(EventNames::EndRunning, this);
}

void GuiBackgroundManager::OnDestroy() {
    PQEventDispatch::UnregisterAllInterests(this);
    MonoSingleton::OnDestroy();
}

void GuiBackgroundManager::SetUIBackgroundToDefault() { SetActive(true, false); }
void GuiBackgroundManager::SetUIBackgroundToDark() { SetActive(false, true); }
void GuiBackgroundManager::Event_StartRunning() { SetActive(false, false); }
void GuiBackgroundManager::Event_EndRunning(PlayerStateWriter&, const std::string&) {
    // The background from before the run is not remembered, so a dark one comes back as the
    // default.
    SetUIBackgroundToDefault();
}

void GuiBackgroundManager::SetActive(bool isDefault, bool isDark) {
    // Either reference may be unset; the other object is still switched.
    if (m_defaultBackground) m_defaultBackground->SetActive(isDefault);
    if (m_darkbackground) m_darkbackground->SetActive(isDark);
}

} // namespace Zephrun
