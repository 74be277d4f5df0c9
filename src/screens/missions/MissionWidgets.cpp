#include "screens/missions/MissionWidgets.h"

#include "core/events/PQEventDispatch.h"
#include "core/log/PQOutput.h"
#include "platform/interface/Image.h"
#include "platform/interface/Text.h"
#include "platform/objects/Object.h"
#include "platform/text/Format.h"
#include "profile/missions/Mission.h"
#include "profile/missions/MissionManager.h"
#include "profile/prizes/PrizeManager.h"
#include "profile/prizes/Reward.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "shell/text/PQLanguage.h"
#include "shell/text/PQLocalisedString.h"
#include "store/catalogue/VendorProduct.h"

DESCRIBE_ENUM(Zephrun::MissionText::MissionTextType, kPrizeValue, kDescription, kRingIcon, kKorrinRingIcon,
              kSpriteIcon, kXpValue, kImage, kPrizeLabel, kPrizeImage)

namespace Zephrun {

DESCRIBE(MissionText, Component, ChainA, SetChainA, Setup, SetVisibility, m_Type, m_IsChainA, m_NextMission,
         m_Refresh, m_boxTag)
DESCRIBE(MissionRewardIcon, Component, ChainA, SetChainA, Setup, PrizeImage, m_IsChainA, m_NextMission,
         m_defaultPrizeImage, m_boxTag)
DESCRIBE(SimpleMissionBox, Component, Refresh, Event_PlayerStateLoadComplete, m_IsChainA, m_refreshInUpdate,
         m_progressBar, m_progressPercent, m_description)
DESCRIBE(MissionComplete, OverlayPage, Refresh, ChainA)

namespace {

Mission* FindMission(bool isChainA, bool isNext) {
    const MissionManager* missions = MissionManager::Instance();
    if (!missions) return nullptr;
    return isNext ? missions->GetNextMission(isChainA) : missions->GetCurrentMission(isChainA);
}

const Reward* FindReward(bool isChainA, bool isNext) {
    const Mission* mission = FindMission(isChainA, isNext);
    return mission ? mission->Get<Reward>() : nullptr;
}

void ShowNumberOfBoxes(Object* tag, const VendorProduct* product, int32_t boxes) {
    if (!tag || !product) return;
    const bool isBox = product->Category() == VendorProduct::ProductCategory::PrizeBox;
    tag->SetActive(isBox && boxes > 1); // the last mission's prize may have been a box
    if (!isBox) return;
    auto* label = tag->GetInSubtree<Text>(Object::Include::Inactive);
    if (!label) return;
    const std::string format = PQLanguage::GetText(LanguageStringIdentifier::LABEL_PRIZE_MULTIPLIER);
    if (format.empty())
        PQOutput::LogError("NullReferenceException. Could not format text for LABEL_PRIZE_MULTIPLIER");
    else
        label->text = Format(format, boxes);
}

} // namespace

// --- MissionText ---

void MissionText::OnFrame() {
    if (std::exchange(m_Refresh, false)) Setup();
}

void MissionText::SetChainA(bool chainA) {
    if (std::exchange(m_IsChainA, chainA) != chainA) Setup();
}

void MissionText::Setup() {
    const Reward* reward = FindReward(m_IsChainA, m_NextMission);
    if (!reward) return;
    const VendorProduct* product = Vendor::GetProduct(reward->ProductID());
    const auto showFor = [&](VendorProduct::ProductCategory category) {
        SetVisibility(product && product->Category() == category);
    };
    using enum MissionTextType;
    switch (m_Type) {
    case kPrizeValue:
        SetText(ToText(reward->RewardInteger(), ","));
        break;
    case kDescription:
        SetText(FindMission(m_IsChainA, m_NextMission)->Description());
        break;
    case kRingIcon:
        showFor(VendorProduct::ProductCategory::GoldRing);
        break;
    case kKorrinRingIcon:
        showFor(VendorProduct::ProductCategory::KorrinRing);
        break;
    case kSpriteIcon:
        showFor(VendorProduct::ProductCategory::Sprite);
        break;
    case kXpValue:
        SetText({});
        break;
    case kImage:
        SetPicture(FindMission(m_IsChainA, m_NextMission)->Image());
        break;
    case kPrizeLabel:
        if (auto* label = Get<PQLocalisedString>())
            label->SetStringID(PrizeManager::ProductIdToPrizeTextIdentifier(reward->ProductID()));
        break;
    case kPrizeImage:
        SetPicture(PrizeManager::ProductIdToPrizeImage(reward->ProductID()));
        break;
    }
    ShowNumberOfBoxes(m_boxTag.Get(), product, reward->RewardInteger());
}

void MissionText::SetVisibility(bool visibility) {
    if (auto* image = Get<Image>()) image->SetEnabled(visibility);
}

void MissionText::SetText(std::string text) {
    if (auto* label = Get<Text>()) label->text = std::move(text);
}

void MissionText::SetPicture(const std::shared_ptr<Picture>& picture) {
    auto* image = Get<Image>();
    if (!image) return;
    if (!std::exchange(m_isOwnPictureKnown, true)) m_ownPicture = image->sprite;
    image->sprite = picture ? picture : m_ownPicture;
    SetVisibility(image->sprite != nullptr);
}

// --- MissionRewardIcon ---

void MissionRewardIcon::SetChainA(bool chainA) {
    if (std::exchange(m_IsChainA, chainA) != chainA) Setup();
}

void MissionRewardIcon::Setup() {
    const Reward* reward = FindReward(m_IsChainA, m_NextMission);
    if (!reward) return;
    m_prizeImage = PrizeManager::ProductIdToPrizeImage(reward->ProductID());
    const VendorProduct* product = Vendor::GetProduct(reward->ProductID());
    if (!product) return PQOutput::LogError("Missing VendorProduct for ID $" + reward->ProductID());
    ShowNumberOfBoxes(m_boxTag.Get(), product, reward->RewardInteger());
}

// --- SimpleMissionBox ---

void SimpleMissionBox::OnCreate() {
    Component::OnCreate();
    // At a low priority, so that MissionManager has found the new missions.
    PQEventDispatch::RegisterInterest(EventNames::PlayerStateLoadComplete, this,
                                      PQEventDispatch::Priority::Low);
}

void SimpleMissionBox::OnFrame() {
    if (m_refreshInUpdate) Refresh(false);
}

void SimpleMissionBox::Refresh(bool fullRefresh) {
    m_mission = FindMission(m_IsChainA, false);
    Owner().SetActive(m_mission != nullptr);
    if (!m_mission) return;
    // During a run, the mission knows more than the profile.
    if (fullRefresh && !m_mission->Owner().IsActive()) m_mission->GetProgressFromPlayerState();

    const float factor = m_mission->CalculateProgressFactor();
    const auto percent = static_cast<int32_t>(std::nearbyint(std::clamp(factor, 0.0f, 1.0f) * 100));
    if (fullRefresh || percent != m_progress) {
        m_progress = percent;
        if (m_progressBar) m_progressBar->fillAmount = factor;
        if (m_progressPercent) m_progressPercent->text = Format("{0}%", percent);
    }
    if (fullRefresh && m_description) m_description->text = m_mission->Description();
}

// --- MissionComplete ---

void MissionComplete::Refresh() {
    if (const MissionManager* missions = MissionManager::Instance()) ChainA = missions->LastCompleteChainA();
}

} // namespace Zephrun
