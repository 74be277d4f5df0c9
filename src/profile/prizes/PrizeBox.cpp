#include "profile/prizes/PrizeBox.h"

#include "core/log/PQOutput.h"
#include "platform/objects/Random.h"
#include "profile/prizes/Reward.h"
#include "store/catalogue/VendorProduct.h"

namespace Zephrun {

DESCRIBE(PrizeBoxContents, Component, m_Probability)
DESCRIBE(PrizeBox, Component, m_productId, m_stringID, m_BoxSprite, m_backupBox)

namespace {

bool GivesSprite(const Reward* reward) {
    const VendorProduct* product = Vendor::GetProduct(reward->ProductID());
    return product && product->Category() == VendorProduct::ProductCategory::Sprite;
}

} // namespace

std::vector<Reward*> PrizeBoxContents::Rewards() const { return Owner().GetAll<Reward>(); }

void PrizeBox::SetupBox() {
    m_boxRewards.clear();
    m_WeightingTotal = 0;
    for (PrizeBoxContents* contents : Owner().GetAllInSubtree<PrizeBoxContents>()) {
        m_boxRewards.push_back(contents);
        m_WeightingTotal += contents->Probability();
    }
}

bool PrizeBox::IsRewardable() const {
    if (!m_backupBox) return true;
    return std::ranges::all_of(m_boxRewards, [](const Ref<PrizeBoxContents>& contents) {
        return std::ranges::all_of(contents->Rewards(), &Vendor::AreAllItemsRewardable, &Reward::ProductID);
    });
}

Reward* PrizeBox::GetRewardByIndex(int32_t index) const {
    if (index < 0 || index >= std::ssize(m_boxRewards)) return nullptr;
    return m_boxRewards[index]->Get<Reward>();
}

std::vector<Reward*> PrizeBox::GetRandomPrizeSet(bool includeSprites) const {
    constexpr int maxDraws = 101;
    if (m_boxRewards.empty()) return {};
    for (int draw = 0; draw < maxDraws; ++draw) {
        std::vector<Reward*> rewards = DrawContents().Rewards();
        if (includeSprites || std::ranges::none_of(rewards, GivesSprite)) return rewards;
    }
    PQOutput::LogError("Could not find a valid product (maybe they all contained sprites?)");
    return {};
}

// A draw on the boundary between two contents gives the later one.
const PrizeBoxContents& PrizeBox::DrawContents() const {
    float rest = Random::Range(0.0f, m_WeightingTotal);
    for (const Ref<PrizeBoxContents>& contents : m_boxRewards) {
        rest -= contents->Probability();
        if (rest < 0) return *contents;
    }
    return *m_boxRewards.back();
}

} // namespace Zephrun
