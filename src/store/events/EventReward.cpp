#include "store/events/EventReward.h"

#include "core/save/PQPropertyList.h"
#include "store/Vendor.h"
#include "store/catalogue/VendorProduct.h"

namespace Zephrun {

EventReward EventReward::CreateFromServerData(const EventRewardDef& data) {
    EventReward reward;
    reward.m_threshold = data.m_threshold;
    for (const RewardDef& prize : data.m_rewardList)
        reward.m_rewards.push_back({prize.m_productId, prize.m_quantity});
    return reward;
}

void EventReward::BringIntoRange() {
    constexpr std::size_t maxPrizes = 100;
    constexpr int32_t maxThreshold = std::numeric_limits<int32_t>::max() - 1; // the pages add 1
    m_threshold = std::clamp(m_threshold, 0, maxThreshold);
    if (m_rewards.size() > maxPrizes) m_rewards.resize(maxPrizes);
    for (Prize& prize : m_rewards) prize.Quantity = std::max(prize.Quantity, 0);
}

const EventReward::Prize& EventReward::At(int32_t index) const {
    static const Prize none;
    return index >= 0 && index < NumRewards() ? m_rewards[index] : none;
}

void EventReward::GetTopPrize(std::string& productId, int32_t& quantity) const {
    int32_t top = 0;
    int32_t topCategory = 0;
    for (int32_t i = 1; i < NumRewards(); ++i) {
        const VendorProduct* const product = Vendor::GetProduct(GetReward(i));
        const int32_t category = product ? static_cast<int32_t>(product->Category()) : 0;
        if (category <= topCategory) continue;
        top = i;
        topCategory = category;
    }
    productId = GetReward(top);
    quantity = GetRewardQuantity(top);
}

bool EventReward::Includes(std::string_view productId) const {
    return std::ranges::find(m_rewards, productId, &Prize::ProductId) != m_rewards.end();
}

void EventReward::OnPropertyStoreSave(PQPropertyList& propertyList, std::string_view prefix) const {
    propertyList.AddProperty(Format("{0}Reward_Threshold", prefix), m_threshold);
    propertyList.AddProperty(Format("{0}Reward_NumRewards", prefix), NumRewards());
    for (int32_t i = 0; i < NumRewards(); ++i) {
        propertyList.AddProperty(Format("{0}Reward_Type{1}", prefix, i), m_rewards[i].ProductId);
        propertyList.AddProperty(Format("{0}Reward_Quantity{1}", prefix, i), m_rewards[i].Quantity);
    }
}

EventReward EventReward::OnPropertyStoreLoad(const PQPropertyList& propertyList, std::string_view prefix) {
    EventReward reward;
    reward.m_threshold = propertyList.AsInt(Format("{0}Reward_Threshold", prefix));
    const int32_t count = propertyList.AsInt(Format("{0}Reward_NumRewards", prefix));
    for (int32_t i = 0; i < count; ++i) {
        const std::string type = Format("{0}Reward_Type{1}", prefix, i);
        if (!propertyList.PropertyValid(type)) break; // the count is damaged
        reward.m_rewards.push_back(
            {propertyList.AsString(type), propertyList.AsInt(Format("{0}Reward_Quantity{1}", prefix, i))});
    }
    return reward;
}

} // namespace Zephrun
