#pragma once

#include "core/systems/MonoSingleton.h"

namespace Zephrun {

class Event;
class InterstitialTriggerController;
class MenuPage;
struct EventDataResponse;

// Decides which live event may announce itself with a dialog: the one with the highest priority whose rule
// could show its dialog now. It must be created before the rules.
class InterstitialTriggerManager : public MonoSingleton<InterstitialTriggerManager> {
    REFLECTED
public:
    void RegisterDialogTriggers(InterstitialTriggerController& rule);
    // Returns null if no rule has this dialog id.
    InterstitialTriggerController* GetInterstitialTriggerControllerFromId(std::string_view contentId) const;
    void CheckDialogTriggers();
    // Whether the event is open and the player has not run in it yet.
    static bool IsInvitationDue(const Event& event);

protected:
    void OnCreate() override;

private:
    void Event_EventDataUpdated(const EventDataResponse&) { CheckDialogTriggers(); }
    void Event_EventDefinitionsUpdated() { CheckDialogTriggers(); }
    void Event_EventDataUpToDate() { CheckDialogTriggers(); }
    void Event_MenuSystemPageOpened(MenuPage&) { CheckDialogTriggers(); }

    std::vector<Ref<InterstitialTriggerController>> m_interstitialTriggers;
};

} // namespace Zephrun
