/*
 * Looks up sell prices by level or rank, with one shared rule for an index outside the list.
 */
#include "content/sprites/SpriteData.h"

namespace Zephrun {
namespace {

// Prices of {10, 25} give 25 for index 1, but 10 for index 2 or -1.
int32_t SellPriceAt(const std::vector<int32_t>& prices, int32_t index) {
    if (prices.empty()) return 0;
    return index >= 0 && index < std::ssize(prices) ? prices[index] : prices.front();
}

} // namespace

DESCRIBE(SpriteSellPrices, Component, m_durableSellPrices, m_consumableSellPrices)
DESCRIBE(SpriteUIData, Component, m_durableEffectStrings, m_consumableEffectString)

int32_t SpriteSellPrices::GetDurableSellPrice(DurableSprite::Level level) const {
    return SellPriceAt(m_durableSellPrices, static_cast<int32_t>(level));
}

int32_t SpriteSellPrices::GetConsumableSellPrice(int32_t rank) const {
    return SellPriceAt(m_consumableSellPrices, rank);
}

} // namespace Zephrun
