/*
 * Reads a day's position from its object's name, collects the prizes on that object and hands the
 * day to the manager.
 */
#include "profile/daily/DailyLoginBonus.h"

#include "core/log/PQOutput.h"
#include "platform/text/Parse.h"
#include "profile/daily/DailyLoginBonusManager.h"
#include "profile/prizes/Reward.h"

namespace Zephrun {

DESCRIBE(DailyLoginBonus, Component)

void DailyLoginBonus::OnStart() {
    const std::string_view name = Owner().Name();
    const std::size_t separator = name.find('_');
    // "Day" and "Day_" end here silently, while "Day_x" is logged below.
    if (separator == name.npos || separator + 1 == name.size()) return;
    const auto order = ParseNumber<int32_t>(name.substr(separator + 1));
    if (!order)
        return PQOutput::LogError(
            Format("\"{0}\" is no day of the login bonus; name it like \"Day_1\"", name));

    m_order = *order;
    for (Reward* reward : Owner().GetAll<Reward>()) m_rewards.emplace_back(reward);
    // Add sorts at once, so the order must be set by now.
    if (!m_rewards.empty() && DailyLoginBonusManager::NotNull())
        DailyLoginBonusManager::Instance()->Add(*this);
}

} // namespace Zephrun
