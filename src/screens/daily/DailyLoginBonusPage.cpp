/*
 * Fills eight numbered day labels and their prize amounts from the language texts and the bonus
 * manager, and passes a claim on to that manager. The labels need only the language, so they are
 * written even when the manager is missing.
 */
#include "screens/daily/DailyLoginBonusPage.h"

#include "profile/daily/DailyLoginBonusManager.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLanguage.h"

namespace Zephrun {

DESCRIBE(DailyLoginBonusPage, Component, ClaimBonuses, SetAllDailyPrizeTotals, m_prizeLableDay1,
         m_prizeLableDay2, m_prizeLableDay3, m_prizeLableDay4, m_prizeLableDay5, m_prizeLableDay6,
         m_prizeLableDay7, m_prizeLableDay8, m_prizeTotalDay1, m_prizeTotalDay2, m_prizeTotalDay3,
         m_prizeTotalDay4, m_prizeTotalDay5, m_prizeTotalDay6, m_prizeTotalDay7, m_prizeTotalDay8)

void DailyLoginBonusPage::ClaimBonuses() {
    if (DailyLoginBonusManager* manager = DailyLoginBonusManager::Instance()) manager->ClaimBonuses();
}

void DailyLoginBonusPage::SetAllDailyPrizeTotals() {
    // The order here ties each member to its day: index 0 is day 1, and so on up to index 7 for
    // day 8.
    const std::array labels{&m_prizeLableDay1, &m_prizeLableDay2, &m_prizeLableDay3, &m_prizeLableDay4,
                            &m_prizeLableDay5, &m_prizeLableDay6, &m_prizeLableDay7, &m_prizeLableDay8};
    const std::string label = PQLanguage::GetText(LanguageStringIdentifier::LABEL_DAY_NUMBER);
    for (std::size_t day = 0; day < labels.size(); ++day) *labels[day] = Format(label, day + 1);

    const DailyLoginBonusManager* manager = DailyLoginBonusManager::Instance();
    if (!manager) return;
    const std::vector<int32_t> values = manager->GetDailyPrizeTotals();
    const std::array totals{&m_prizeTotalDay1, &m_prizeTotalDay2, &m_prizeTotalDay3, &m_prizeTotalDay4,
                            &m_prizeTotalDay5, &m_prizeTotalDay6, &m_prizeTotalDay7, &m_prizeTotalDay8};
    for (std::size_t day = 0; day < totals.size(); ++day) SetTotal(*totals[day], values, day);
}

void DailyLoginBonusPage::SetTotal(int32_t& total, const std::vector<int32_t>& totals, std::size_t index) {
    // With five totals, indexes 0 to 4 are written, and 5 to 7 leave their amounts untouched.
    if (index < totals.size()) total = totals[index];
}

} // namespace Zephrun
