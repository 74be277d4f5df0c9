#include "profile/prizes/PrizeBoxManager.h"

#include "platform/text/Unicode.h"
#include "profile/PlayerStateWriter.h"
#include "profile/ladder/FeatureUnlockManager.h"
#include "profile/prizes/PrizeBox.h"
#include "profile/prizes/Reward.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLanguage.h"
#include "store/catalogue/VendorProduct.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/DialogSystem.h"

namespace Zephrun {

DESCRIBE(PrizeBoxManager, MonoSingleton<PrizeBoxManager>)
DESCRIBE(PrizeBoxManagerLoader, MonoSingleton<PrizeBoxManagerLoader>)

void PrizeBoxManagerLoader::OnCreate() {
    MonoSingleton::OnCreate();
    if (Instance() == this) StartRoutine(Load());
}

Routine PrizeBoxManagerLoader::Load() {
    while (PrizeBoxManager::IsNull()) co_await NextFrame();
    PrizeBoxManager::Instance()->SetupPrizeBoxes();
}

void PrizeBoxManager::SetupPrizeBoxes() {
    for (PrizeBox* box : Owner().GetAllInSubtree<PrizeBox>()) {
        m_PrizeBoxes[ToLower(box->ProductId())] = box;
        box->SetupBox();
    }
}

// --- Lookups ---

PrizeBox* PrizeBoxManager::GetPrizeBoxByName(std::string_view productId) {
    if (IsNull()) return nullptr;
    const auto& boxes = Instance()->m_PrizeBoxes;
    const auto found = boxes.find(ToLower(productId));
    PrizeBox* box = found == boxes.end() ? nullptr : found->second.Get();
    return box && !box->IsRewardable() ? box->BackupBox() : box;
}

std::string PrizeBoxManager::GetPrizeBoxName(std::string_view productId) {
    return PQLanguage::GetText(GetPrizeBoxNameIdentifier(productId));
}
LanguageStringIdentifier PrizeBoxManager::GetPrizeBoxNameIdentifier(std::string_view productId) {
    const PrizeBox* box = GetPrizeBoxByName(productId);
    return box ? box->StringID() : LanguageStringIdentifier::None;
}
std::shared_ptr<Picture> PrizeBoxManager::GetPrizeBoxSprite(std::string_view productId) {
    const PrizeBox* box = GetPrizeBoxByName(productId);
    return box ? box->BoxSprite() : nullptr;
}

// --- Opening boxes ---

namespace {

std::vector<Reward*> DrawPrizeSet(const PrizeBox& box) {
    const PlayerState* profile = PlayerState::Instance();
    return box.GetRandomPrizeSet(FeatureUnlockManager::CheckFeatureUnlockStatus(
        profile ? profile->GetXPLevel() : 0, LanguageStringIdentifier::FEATURE_UNLOCK_SPRITES));
}

// The quantity of a gift comes from outside, and each box takes a moment to open.
constexpr int32_t maxBoxesAtOnce = 1000;

} // namespace

void PrizeBoxManager::AwardPrizeBox(std::string_view productId, PlayerStateWriter& writer, int32_t quantity,
                                    bool showPopup) {
    const PrizeBox* box = GetPrizeBoxByName(productId);
    if (!box) return;
    quantity = std::min(quantity, maxBoxesAtOnce);
    if (showPopup) {
        Instance()->MakePrizeStack(*box, quantity);
        Instance()->AwardNextPrizeInBox(writer, true);
        return;
    }
    for (int32_t opened = 0; opened < quantity; ++opened) {
        for (const Reward* reward : DrawPrizeSet(*box)) reward->Award(false, writer);
    }
}

void PrizeBoxManager::MakePrizeStack(const PrizeBox& box, int32_t prizes) {
    m_prizeStack.clear();
    for (int32_t prize = 0; prize < prizes; ++prize) {
        const std::vector<Reward*> rewards = DrawPrizeSet(box);
        m_prizeStack.insert(m_prizeStack.end(), rewards.begin(), rewards.end());
    }
}

// Only the dialog of a sprite continues with the next prize, so prizes without a dialog are given at once.
void PrizeBoxManager::AwardNextPrizeInBox(PlayerStateWriter& writer, bool showPopup) {
    m_showPopup = showPopup;
    bool opensDialog = false;
    while (!m_prizeStack.empty() && !opensDialog) {
        const Ref<Reward> reward = std::move(m_prizeStack.back());
        m_prizeStack.pop_back();
        if (!reward) continue;
        const VendorProduct* product = Vendor::GetProduct(reward->ProductID());
        opensDialog = showPopup && product && product->Category() == VendorProduct::ProductCategory::Sprite;
        reward->Award(showPopup, writer);
    }
}

void PrizeBoxManager::AwardNextPrizeInBox() {
    if (NotNull()) Instance()->StartRoutine(Instance()->AwardNextPrizeAfterDialog());
}

Routine PrizeBoxManager::AwardNextPrizeAfterDialog() {
    if (DialogSystem::Instance()->IsPageOpen(DialogPageIdentifier::sprite_drop_dialog)) co_await NextFrame();
    if (m_prizeStack.empty()) co_return;
    PlayerStateWriter writer("Redeeming next prize in box");
    AwardNextPrizeInBox(writer, m_showPopup);
    writer.Dispose();
}

} // namespace Zephrun
