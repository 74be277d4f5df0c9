#pragma once

#include "core/Platform.h"

namespace Zephrun {

// The texts of the login calendar, and its button.
class DailyLoginBonusPage : public Component {
    REFLECTED
public:
    void ClaimBonuses();
    // Fills in the labels and the amounts. Days that the calendar does not have keep their amounts.
    void SetAllDailyPrizeTotals();

private:
    static void SetTotal(int32_t& total, const std::vector<int32_t>& totals, std::size_t index);

    std::string m_prizeLableDay1;
    std::string m_prizeLableDay2;
    std::string m_prizeLableDay3;
    std::string m_prizeLableDay4;
    std::string m_prizeLableDay5;
    std::string m_prizeLableDay6;
    std::string m_prizeLableDay7;
    std::string m_prizeLableDay8;
    int32_t m_prizeTotalDay1 = 0;
    int32_t m_prizeTotalDay2 = 0;
    int32_t m_prizeTotalDay3 = 0;
    int32_t m_prizeTotalDay4 = 0;
    int32_t m_prizeTotalDay5 = 0;
    int32_t m_prizeTotalDay6 = 0;
    int32_t m_prizeTotalDay7 = 0;
    int32_t m_prizeTotalDay8 = 0;
};

} // namespace Zephrun
