#pragma once

#include "core/Platform.h"
#include "platform/data/Asset.h"
#include "platform/text/Format.h"
#include "publisher/gifts/GiftCodeRecords.h"

namespace Zephrun {

// Names the companion sprite that a gift code's item stands for.
struct GiftSprite {
    REFLECTED_RECORD
    int32_t m_item = 0;
    std::string m_sprite; // in the catalogue of durable sprites
};

// All gift sprites: the asset "Assets/GiftSprites".
class GiftSprites : public Asset {
    REFLECTED
public:
    std::vector<GiftSprite> m_sprites;
};

// Grants the rewards of a redeemed gift code.
class GiftCodeRewards {
public:
    // Fills in the names of the rewards. A reward that cannot be granted is logged and removed from the list.
    // Returns false if the player has already received the rewards with this receipt.
    static bool Grant(std::vector<GiftCodeActivityRewardClass>& rewards, std::string_view receipt = {});
    // The entry of the profile's inventory that records a receipt.
    static std::string InventoryIdOf(std::string_view receipt) { return Format("GiftCode {0}", receipt); }
};

} // namespace Zephrun
