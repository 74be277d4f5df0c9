#pragma once

#include "server/records/EventRecords.h"

namespace Zephrun {

class PQPropertyList;

// One tier of an event's rewards. The server pays it through the inbox.
class EventReward {
public:
    static constexpr std::string_view DefaultProductId = "GoldRing";

    struct Prize {
        std::string ProductId{DefaultProductId};
        int32_t Quantity = 0;
    };

    static EventReward CreateFromServerData(const EventRewardDef& data);
    static EventReward OnPropertyStoreLoad(const PQPropertyList& propertyList, std::string_view prefix);
    void OnPropertyStoreSave(PQPropertyList& propertyList, std::string_view prefix) const;
    // The server or a damaged save can hold any number.
    void BringIntoRange();

    // For a progress tier the score to reach, for a ranking tier the last rank that it pays.
    int32_t Threshold() const { return m_threshold; }
    int32_t NumRewards() const { return static_cast<int32_t>(m_rewards.size()); }
    // Return the default product and 0 for an invalid index.
    const std::string& GetReward(int32_t index) const { return At(index).ProductId; }
    int32_t GetRewardQuantity(int32_t index) const { return At(index).Quantity; }
    // The prize to show. The first one only counts if no later prize is in a category above XP.
    void GetTopPrize(std::string& productId, int32_t& quantity) const;
    bool Includes(std::string_view productId) const;

private:
    const Prize& At(int32_t index) const;

    int32_t m_threshold = 0;
    std::vector<Prize> m_rewards;
};

using EventRewards = std::vector<EventReward>;

} // namespace Zephrun
