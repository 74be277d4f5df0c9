#include "profile/SpriteInventory.h"

#include "content/sprites/DurableSpriteInstance.h"
#include "content/sprites/SpriteDatabase.h"
#include "platform/objects/Random.h"

#include <numeric>

namespace Zephrun {
namespace {

// Returns the first index at which the running total reaches the draw. Without any weight that is 0.
int32_t DrawWeightedIndex(std::span<const float> weights) {
    float rest = Random::Range(0.0f, std::accumulate(weights.begin(), weights.end(), 0.0f));
    int32_t index = 0;
    for (; index + 1 < std::ssize(weights); ++index) {
        rest -= weights[index];
        if (rest <= 0) break;
    }
    return index;
}

// Returns how likely DrawWeightedIndex() is to return each index.
std::vector<float> ChancesOf(std::span<const float> weights) {
    const float total = std::accumulate(weights.begin(), weights.end(), 0.0f);
    std::vector<float> chances;
    for (const float weight : weights) chances.push_back(total > 0 ? weight / total : chances.empty());
    return chances;
}

std::vector<float> DropRatesOf(std::span<const SpriteDefinition> sprites) {
    std::vector<float> rates;
    for (const SpriteDefinition& definition : sprites) {
        const Sprite* sprite = SpriteDatabase::GetSprite(definition);
        rates.push_back(sprite ? sprite->DropRate : 0);
    }
    return rates;
}

} // namespace

SpriteInventory::NewSprite SpriteInventory::CreateSpriteInstance(const SpriteDefinition& definition,
                                                                 int32_t packedState) {
    if (ConsumableSprite* sprite = SpriteDatabase::GetConsumableSprite(definition))
        return std::make_shared<ConsumableSpriteInstance>(*sprite, sprite->Get<SpriteBehaviour>());
    DurableSpriteData data;
    data.UnpackData(packedState);
    return CreateSpriteInstance(definition, data);
}

SpriteInventory::NewSprite SpriteInventory::CreateSpriteInstance(const SpriteDefinition& definition,
                                                                 const DurableSpriteData& data) {
    DurableSprite* sprite = SpriteDatabase::GetDurableSprite(definition);
    if (!sprite) return nullptr;
    return std::make_shared<DurableSpriteInstance>(*sprite, sprite->Get<SpriteBehaviour>(), data);
}

SpriteInventory::NewSprite SpriteInventory::CreateRandomSpriteInstance() {
    if (IsNull()) return nullptr;
    const float consumable = Instance()->m_ConsumeableSpriteProbability;
    const float draw = Random::Range(0.0f, consumable + Instance()->m_DurableSpriteProbability);
    return draw <= consumable ? CreateRandomConsumableSpriteInstance() : CreateRandomDurableSpriteInstance();
}

SpriteInventory::NewSprite SpriteInventory::CreateRandomDurableSpriteInstance() {
    if (IsNull()) return nullptr;
    const int32_t level = DrawWeightedIndex(Instance()->m_DurableSpriteLevelProbabilities);
    return CreateRandomDurableSpriteInstance(DurableSprite::ClampLevel(level));
}

SpriteInventory::NewSprite SpriteInventory::CreateRandomDurableSpriteInstance(DurableSprite::Level level) {
    return CreateSpriteInstance(
        SelectRandomSpriteFromList(SpriteDatabase::GetEnabledDurableSpritesInDatabase()),
        DurableSpriteData{level});
}

SpriteInventory::NewSprite SpriteInventory::CreateRandomConsumableSpriteInstance() {
    if (IsNull()) return nullptr;
    return CreateRandomConsumableSpriteInstance(
        DrawWeightedIndex(Instance()->m_ConsumeableSpriteRankProbabilities));
}

SpriteInventory::NewSprite SpriteInventory::CreateRandomConsumableSpriteInstance(int32_t rank) {
    return CreateSpriteInstance(
        SelectRandomSpriteFromList(SpriteDatabase::GetEnabledConsumeableSpritesInDatabase(rank)));
}

SpriteDefinition SpriteInventory::SelectRandomSpriteFromList(std::span<const SpriteDefinition> sprites) {
    if (sprites.empty()) return SpriteDefinition::CreateEmpty();
    return sprites[DrawWeightedIndex(DropRatesOf(sprites))];
}

std::vector<SpriteInventory::Chance> SpriteInventory::GetRandomSpriteChances() {
    if (IsNull()) return {};
    std::vector<Chance> chances;
    const auto add = [&](std::span<const SpriteDefinition> sprites, float share) {
        const std::vector<float> parts = ChancesOf(DropRatesOf(sprites));
        for (std::size_t i = 0; i < parts.size(); ++i) chances.push_back({sprites[i], share * parts[i]});
    };
    const std::array types{Instance()->m_DurableSpriteProbability,
                           Instance()->m_ConsumeableSpriteProbability};
    const std::vector<float> typeChances = ChancesOf(types);
    add(SpriteDatabase::GetEnabledDurableSpritesInDatabase(), typeChances[0]);
    const std::vector<float> ranks = ChancesOf(Instance()->m_ConsumeableSpriteRankProbabilities);
    for (int32_t rank = 0; rank < std::ssize(ranks); ++rank)
        add(SpriteDatabase::GetEnabledConsumeableSpritesInDatabase(rank), typeChances[1] * ranks[rank]);
    return chances;
}

std::vector<float> SpriteInventory::GetRandomDurableLevelChances() {
    return IsNull() ? std::vector<float>() : ChancesOf(Instance()->m_DurableSpriteLevelProbabilities);
}

} // namespace Zephrun
