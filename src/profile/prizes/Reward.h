#pragma once

#include "core/Platform.h"

namespace Zephrun {

class PlayerStateWriter;

// A prize, as a product of the store's catalogue.
class Reward : public Component {
    REFLECTED
public:
    const std::string& ProductID() const { return m_productId; }
    // The quantity. For the sprite products it is a level, a rank or a unique id.
    int32_t RewardInteger() const { return m_integer; }

    // Grants the prize in a transaction of its own, or through the caller's open one.
    void Award(bool popup) const;
    void Award(bool popup, PlayerStateWriter& writer) const;

private:
    std::string m_productId;
    int32_t m_integer = 0;
};

} // namespace Zephrun
