/*
 * Keeps one row per achievement in a panel and writes how many are unlocked. Show() fits the rows
 * at once, whereas the count waits for the next OnFrame(): Show() and the load event merely set
 * m_refreshText, which OnFrame() clears as it writes. Both steps give up silently when the manager
 * or a needed part of the layout is missing.
 */
#include "screens/achievements/AchievementsMenu.h"

#include "core/events/PQEventDispatch.h"
#include "profile/achievements/AchievementsManager.h"
#include "screens/achievements/AchievementEntry.h"
#include "server/friends/BXPluginSocial.h"
#include "shell/TagNames.h"
#include "shell/text/PQLocalisedString.h"

namespace Zephrun {

DESCRIBE(AchievementsMenu, MenuPage, DisplayAchievements, Event_PlayerStateLoadComplete, m_achievementEntry,
         m_achievementsPanel, m_countText, m_countLocalisedText)

void AchievementsMenu::OnStart() {
    MenuPage::OnStart();
    PQEventDispatch::RegisterInterest(EventNames::PlayerStateLoadComplete, this);
}

void AchievementsMenu::Show(const Value& parameters) {
    MenuPage::Show(parameters);
    RefreshAchievementList();
    m_refreshText = true;
}

void AchievementsMenu::OnFrame() {
    MenuPage::OnFrame();
    if (std::exchange(m_refreshText, false)) RefreshText();
}

void AchievementsMenu::RefreshAchievementList() {
    const AchievementsManager* manager = AchievementsManager::Instance();
    if (!m_achievementsPanel || !m_achievementEntry || !manager) return;
    // The rows are gathered first, so that destroying or copying one below does not change the
    // children during the walk.
    std::vector<Object*> rows;
    for (const auto& child : m_achievementsPanel->Children()) {
        if (child->Tag() == TagNames::AchievementMenuEntry) rows.push_back(child.get());
    }
    if (rows.empty()) return;

    const auto count = static_cast<std::size_t>(manager->GetNumAchievements());
    // With 12 achievements, 15 rows lose the last three, and 10 rows gain two copies of the
    // template.
    while (rows.size() > count) {
        Object::DestroyNow(rows.back());
        rows.pop_back();
    }
    while (rows.size() < count) rows.push_back(&m_achievementEntry->Copy(m_achievementsPanel.Get()));
    for (std::size_t row = 0; row < count; ++row) {
        // Inactive parts are searched too, or a hidden entry would keep its old achievement.
        if (auto* entry = rows[row]->GetInSubtree<AchievementEntry>(Object::Include::Inactive))
            entry->Setup(manager->GetAchievement(static_cast<int32_t>(row)));
    }
}

void AchievementsMenu::RefreshText() {
    const AchievementsManager* manager = AchievementsManager::Instance();
    if (!manager || !m_countText.IsValid() || !m_countLocalisedText.IsValid()) return;
    const auto* text = dynamic_cast<Component*>(m_countText.Target());
    // A target that is not a component, or has no PQLocalisedString, leaves the count unwritten.
    if (auto* count = text ? text->Get<PQLocalisedString>() : nullptr)
        count->FormatString(manager->CalcNumAchievementsUnlocked(), manager->GetNumAchievements());
}

void AchievementsMenu::DisplayAchievements() {
    if (const AchievementsManager* manager = AchievementsManager::Instance()) manager->ReportAllProgress();
    BXPluginSocial::DisplayAchievements();
}

} // namespace Zephrun
