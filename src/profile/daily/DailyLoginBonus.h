#pragma once

#include "core/Platform.h"

namespace Zephrun {

class Reward;

// One day of the login calendar. Its prizes are the Reward components on its object, whose name ends in "_"
// and the day's position: "Day_1".
class DailyLoginBonus : public Component {
    REFLECTED
public:
    int32_t Order() const { return m_order; }
    void SetOrder(int32_t order) { m_order = order; }
    const std::vector<Ref<Reward>>& Rewards() const { return m_rewards; }
    void SetRewards(std::vector<Ref<Reward>> rewards) { m_rewards = std::move(rewards); }

protected:
    void OnStart() override;

private:
    int32_t m_order = 0;
    std::vector<Ref<Reward>> m_rewards;
};

} // namespace Zephrun
