#pragma once

#include "profile/prizes/PrizeBox.h"
#include "profile/prizes/PrizeBoxManager.h"
#include "profile/prizes/Reward.h"
#include "store/Vendor.h"
#include "store/catalogue/VendorProduct.h"

// What a prize is worth in gold rings, on average if it is a box. A premium ring counts as 100. A companion
// is worth more to a player who buys one than to a player who sells one, so the caller says how much.
inline double WorthOfPrize(const std::string& product, double quantity, double worthOfCompanion) {
    using namespace Zephrun;
    using enum VendorProduct::ProductCategory;
    switch (Vendor::GetProduct(product)->Category()) {
    case XP:
        return 0;
    case GoldRing:
        return quantity;
    case KorrinRing:
        return quantity * 100;
    case Sprite:
        return worthOfCompanion; // its quantity is a level
    case PrizeBox: {
        double sum = 0, weights = 0;
        for (const auto& contents : PrizeBoxManager::GetPrizeBoxByName(product)->Contents()) {
            weights += contents->Probability();
            for (const Reward* reward : contents->Rewards())
                sum += contents->Probability() *
                       WorthOfPrize(reward->ProductID(), reward->RewardInteger(), worthOfCompanion);
        }
        return quantity * sum / weights;
    }
    default:
        throw std::logic_error("How much is " + product + " worth?");
    }
}
