#pragma once

#include "ui/binding/PropertyReference.h"
#include "ui/pages/MenuPage.h"

namespace Zephrun {

class PlayerState;

// The menu page that lists all achievements.
class AchievementsMenu : public MenuPage {
    REFLECTED
public:
    void Show(const Value& parameters) override;

    // Reports the progress to the platform and opens the platform's own page.
    void DisplayAchievements();

    // Fills the rows of the panel, then adds or removes rows until there is one for each achievement. Does
    // nothing if the panel has no row to begin with.
    void RefreshAchievementList();
    void RefreshText();

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    // The rows read the new profile by themselves, but the count does not.
    void Event_PlayerStateLoadComplete(const PlayerState&) { m_refreshText = true; }

    Ref<Object> m_achievementEntry;         // the template of a row
    Ref<Object> m_achievementsPanel;        // its rows are tagged "Achievement Menu Entry"
    PropertyReference m_countText;          // a text with a PQLocalisedString
    PropertyReference m_countLocalisedText; // the count is only written if this is set too
    bool m_refreshText = false;
};

} // namespace Zephrun
