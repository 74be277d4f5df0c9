#pragma once

#include "core/Platform.h"

namespace Zephrun {

// A prize, as a product of the store's catalogue.
// PENDING: PrizeManager. Award, which grants the prize through that manager, is missing.
class Reward : public Component {
    REFLECTED
public:
    const std::string& ProductID() const { return m_productId; }
    // The quantity. For the sprite products it is a level, a rank or a unique id.
    int32_t RewardInteger() const { return m_integer; }

private:
    std::string m_productId;
    int32_t m_integer = 0;
};

} // namespace Zephrun
