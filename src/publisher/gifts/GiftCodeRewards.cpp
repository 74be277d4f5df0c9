/*
 * Grants the rewards of a redeemed gift code to the player's profile. Grant refuses a receipt that
 * the inventory already holds, shortens an oversized list, records the receipt and then walks
 * through the rewards. Items 1 and 2 give rings through the vendor, and higher ones are looked up
 * as sprites in an asset. The helpers share one PlayerStateWriter and return the identifier of a
 * text, or an empty string on failure, which removes the reward from the caller's list.
 */
#include "publisher/gifts/GiftCodeRewards.h"

#include "content/sprites/Sprite.h"
#include "content/sprites/SpriteDatabase.h"
#include "core/log/PQOutput.h"
#include "platform/data/Resources.h"
#include "profile/PlayerStateWriter.h"
#include "profile/SpriteInventory.h"
#include "shell/text/CorvaneEnumExtensions.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "store/Vendor.h"

namespace Zephrun {

DESCRIBE_RECORD(GiftSprite, m_item, m_sprite)
DESCRIBE_ASSET(GiftSprites, Asset, m_sprites)

namespace {

constexpr int32_t goldRings = 1;
// These two items are tested before the sprite table, so an entry there with item 1 or 2 would not
// be reached.
constexpr int32_t korrinRings = 2;
// What one gift may contain. More can only be a mistake of the service.
constexpr std::size_t mostRewards = 100;
// Applies to the whole gift, not to one reward.
constexpr int32_t mostSprites = 1000;

// Returns the identifier of the text that names the rings, or an empty string if nothing was granted.
std::string GrantRings(std::string_view product, int32_t count, PlayerStateWriter& writer,
                       LanguageStringIdentifier name) {
    const bool isGranted =
        Vendor::RewardContent(Vendor::RewardContext(product, count), writer, nullptr, "RoroVize");
    return isGranted ? CorvaneEnumExtensions::GetString(name) : "";
}

SpriteDefinition FindSprite(int32_t item) {
    const std::shared_ptr<GiftSprites> table = Resources::Load<GiftSprites>("Assets/GiftSprites");
    // A missing table, like an item without an entry, gives an invalid definition, which
    // GrantSprites treats as a failure.
    if (!table) return {};
    const auto entry = std::ranges::find(table->m_sprites, item, &GiftSprite::m_item);
    if (entry == table->m_sprites.end()) return {};
    const auto definition = SpriteDefinition::Create(SpriteDefines::SpriteType::Durable, entry->m_sprite);
    // The sprite must be both in the enabled list and enabled in the game.
    const bool isAvailable = std::ranges::count(SpriteDatabase::GetAllEnabledSprites(), definition) > 0 &&
                             SpriteDatabase::IsSpriteEnabledInGame(definition);
    return isAvailable ? definition : SpriteDefinition();
}

// `room` is the number of sprites that the gift may still grant.
std::string GrantSprites(int32_t item, int32_t count, int32_t& room, PlayerStateWriter& writer) {
    const SpriteDefinition definition = FindSprite(item);
    // A reward is granted whole or not at all. With room for 1000, a reward of 600 leaves 400; a
    // following 500 is refused, but a later 300 still fits.
    if (!definition.IsValid() || count > room) return "";
    room -= count;
    // Each sprite gets an instance of its own.
    for (int32_t i = 0; i < count; ++i)
        SpriteInventory::Add(SpriteInventory::CreateSpriteInstance(definition), writer);
    return CorvaneEnumExtensions::GetString(SpriteDatabase::GetSprite(definition)->NameStringIdentifier);
}

} // namespace

bool GiftCodeRewards::Grant(std::vector<GiftCodeActivityRewardClass>& rewards, std::string_view receipt) {
    const std::string receiptId = InventoryIdOf(receipt);
    // A receipt in the inventory means that this answer was already handled, so nothing is granted
    // and the list stays as it is. An empty receipt skips the test.
    if (!receipt.empty() && PlayerState::Instance()->GetInventoryCount(receiptId) > 0) return false;
    if (rewards.size() > mostRewards) {
        PQOutput::LogError(
            Format("The gift has {0} rewards. Only {1} are granted", rewards.size(), mostRewards));
        // Cuts off the end of the list: of 120 rewards the first 100 remain.
        rewards.resize(mostRewards);
    }
    // The receipt enters the save no later than the first reward.
    PlayerStateWriter writer("RoroVize Gift Code");
    if (!receipt.empty()) writer.PlayerState.AddToInventory(receiptId, 1);
    int32_t roomForSprites = mostSprites;
    std::erase_if(rewards, [&](GiftCodeActivityRewardClass& reward) {
        // An item that is not a number becomes 0, and the reward then stays in the list without
        // being granted.
        const int32_t item = ParseNumber<int32_t>(reward.item_id).value_or(0);
        const int32_t count = ParseNumber<int32_t>(reward.num).value_or(0);
        if (item <= 0) return false; // the pages ignore it
        if (count > 0) {
            // The result replaces the name that the service sent, so an empty one marks the
            // failure for the test below.
            reward.name = item == goldRings ? GrantRings(Vendor::ProductNames::GoldRingProductName, count,
                                                         writer, LanguageStringIdentifier::LABEL_RINGS)
                          : item == korrinRings
                              ? GrantRings(Vendor::ProductNames::KorrinRingProductName, count, writer,
                                           LanguageStringIdentifier::LABEL_KRR)
                              : GrantSprites(item, count, roomForSprites, writer);
        }
        if (reward.name.empty()) {
            PQOutput::LogError(
                Format("The gift \"{0}\" cannot be granted {1} times", reward.item_id, reward.num));
            // Returning true erases the reward, so the caller does not see it.
            return true;
        }
        PQOutput::Log(Format("兑换成功: 道具id: {0} 数量 {1}", reward.item_id, reward.num));
        return false;
    });
    // The answer was handled, even if each of its rewards was refused.
    return true;
}

} // namespace Zephrun
