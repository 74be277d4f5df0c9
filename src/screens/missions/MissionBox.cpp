#include "screens/missions/MissionBox.h"

#include "analytics/Telemetry.h"
#include "platform/animation/Animator.h"
#include "platform/objects/Time.h"
#include "presentation/tutorial/FTUEManager.h"
#include "profile/ladder/ProgressLadderManager.h"
#include "profile/missions/Mission.h"
#include "profile/missions/MissionManager.h"
#include "screens/missions/MissionWidgets.h"
#include "shell/flow/PauseSystem.h"
#include "store/vip/VipManager.h"
#include "ui/pages/PageTime.h"
#include "ui/store/ProductPriceHelper.h"

namespace Zephrun {

DESCRIBE(MissionBox, PrizeReveal, Refresh, IsCompleted, OnSkipMission, ProductID, CostIndex, SetCostIndex,
         Ignore, SetIgnore, ScreenActive, ClaimInboxPrize, AwardAnimationComplete, SwapAnimationReady,
         SwapAnimationComplete, Started, Finished, MergedString, m_IsChainA, m_ReferenceNextMission,
         m_refreshInUpdate, m_ignore, m_flipAnimationName, m_awardAnimationName, m_resetAnimationName,
         m_preFlipAnimationDelay, m_progressSpeed, m_progressBar, m_progressPercent, m_completed,
         m_onCompletedMission, m_onClaimed)

namespace {

constexpr int32_t cardSpeed = Animator::Hash("Speed"); // of its clips

int32_t BitOfChain(bool isChainA) { return isChainA ? MissionManager::ChainA : MissionManager::ChainB; }

} // namespace

void MissionBox::OnEnable() {
    PrizeReveal::OnEnable();
    m_bWasSkipped = false;
    m_myTime = Time::Real();
    ReadMission();
    // During a run, the mission knows more than the profile.
    if (m_mission && !m_mission->Owner().IsActive()) m_mission->GetProgressFromPlayerState();
    Refresh(true); // before the first frame, which would show an empty card if the chain has no mission
    UpdateSkipButton();
    UpdateMissionText(false);
    PlayAnimation(m_resetAnimationName);
}

// The player may leave the prize page before a completed mission has made room for the next one.
void MissionBox::OnDisable() {
    PrizeReveal::OnDisable();
    if (m_ReferenceNextMission || !(Started || m_bWasSkipped)) return;
    ReadMission();
    if (IsCompleted()) EndRunOfChain();
}

void MissionBox::OnFrame() {
    m_myDeltaTime = static_cast<float>(0.01 * (Time::Real() - m_myTime));
    if (auto* animator = Get<Animator>()) animator->SetFloat(cardSpeed, PageTime::Speed());
    if (m_refreshInUpdate) Refresh(false);
}

// --- Display ---

void MissionBox::ReadMission() {
    const MissionManager* missions = MissionManager::Instance();
    if (!missions)
        m_mission = nullptr;
    else
        m_mission = m_ReferenceNextMission ? missions->GetNextMission(m_IsChainA)
                                           : missions->GetCurrentMission(m_IsChainA);
}

Mission* MissionBox::GetMission() const { return m_mission.Get(); }

bool MissionBox::IsCompleted() const { return m_mission && m_mission->IsComplete(); }

void MissionBox::Refresh(bool bForce) {
    ReadMission();
    Owner().SetActive(m_mission != nullptr);
    if (!m_mission) return;
    const float target = m_ReferenceNextMission ? 0 : m_mission->CalculateProgressFactor();
    const bool isClimbing = !bForce && m_progress < target;
    // The bar climbs faster the longer the box has been visible.
    ShowProgress(isClimbing ? std::min(m_progress + m_progressSpeed * m_myDeltaTime, target) : target);
}

void MissionBox::ShowProgress(float progress) {
    m_progress = progress;
    m_progressBar.Set(progress);
    m_completed.Set(progress >= 1);
    // Only a complete mission shows 100%.
    const int32_t percent =
        progress >= 1 ? 100 : std::min(static_cast<int32_t>(std::floor(progress * 100 + 0.5f)), 99);
    if (std::exchange(m_percent, percent) != percent)
        m_progressPercent.Set(m_progressPercentFormatted.GetString(percent));
}

void MissionBox::UpdateMissionText(bool bIgnoreNextMission) {
    for (MissionText* text : Owner().GetAllInSubtree<MissionText>(Object::Include::Inactive)) {
        if (bIgnoreNextMission && text->ShowsNextMission()) continue;
        text->SetChainA(m_IsChainA);
        text->Setup();
    }
    for (auto* price : Owner().GetAllInSubtree<ProductPriceHelper>(Object::Include::Inactive))
        price->RefreshFields();
}

void MissionBox::PlayAnimation(const std::string& state) const {
    auto* animator = Get<Animator>();
    if (animator && !state.empty()) animator->Play(state);
}

// --- Skipping ---

std::string MissionBox::ProductID() const {
    return m_mission ? m_mission->SkipProductID() : std::string(Vendor::ProductNames::SkipMission);
}

void MissionBox::UpdateSkipButton() {
    Object* button = Owner().FindChild("Button_Skip");
    if (!button) return;
    ReadMission();
    if (!m_mission) return;
    const VendorProduct* product = Vendor::GetProduct(m_mission->SkipProductID());
    const float factor = m_mission->CalculateProgressFactor();
    if (product && factor < 1)
        m_costIndex = static_cast<int32_t>(factor * static_cast<float>(product->GetCostIndexCount()));
    button->SetActive(!PauseSystem::IsGamePaused() && !MissionManager::Instance()->IsFTUEActive() &&
                      !m_mission->IsComplete());
}

void MissionBox::OnSkipMission() {
    if (const MissionManager* missions = MissionManager::Instance())
        SkipMission(missions->GetCurrentMission(m_IsChainA));
}

void MissionBox::SkipMission(Mission* mission) {
    if (!mission || mission->IsComplete()) return;
    Telemetry::SetSkippingMission(*mission);
    // The page may be closed before the purchase ends, for example by an offer of more rings.
    Vendor::AttemptPurchase(mission->SkipProductID(), m_costIndex, true,
                            [box = Ref<MissionBox>(this), skipped = Ref<Mission>(mission)](
                                bool success, PlayerStateWriter* writer, Vendor::VendorContext* context) {
                                return !success || (skipped && CompleteSkip(box, *skipped, *writer, context));
                            });
}

// Returns whether the price is charged.
bool MissionBox::CompleteSkip(const Ref<MissionBox>& box, Mission& mission, PlayerStateWriter& writer,
                              const Vendor::VendorContext* context) {
    if (mission.IsComplete()) return false;
    if (const auto* purchase = dynamic_cast<const Vendor::PurchaseContext*>(context))
        mission.SetSkipCostIndex(purchase->PurchaseIndex);
    mission.SetComplete(true);
    MissionManager& missions = *MissionManager::Instance();
    missions.Skipped(mission);
    missions.StoreCompletedMissionProgress(&writer);
    if (box && box->IsActiveAndEnabled())
        box->ShowSkip();
    else // the next run may have started already, so the missions' run must not end here
        missions.UpdateIndicies(BitOfChain(mission.m_IsChainA));
    return true;
}

void MissionBox::ShowSkip() {
    if (Object* button = Owner().FindChild("Button_Skip")) button->SetActive(false);
    Refresh(true);
    m_bWasSkipped = true;
    PlayAnimation(m_resetAnimationName);
    PlayAnimation(m_awardAnimationName);
}

// --- The sequence on the prize page ---

void MissionBox::ScreenActive() {
    Finished = false;
    Started = true;
    PlayAnimation(m_resetAnimationName);
    ReadMission();
    if (!m_mission) return;
    if (m_mission->IsComplete()) {
        StartRoutine(CompleteMission());
    } else {
        EndRunOfChain();
        Finished = true;
    }
}

Routine MissionBox::CompleteMission() {
    Routine delay = PageTime::Wait(m_preFlipAnimationDelay);
    co_await delay;
    m_onCompletedMission.Raise();
    UpdateSkipButton();
}

void MissionBox::AwardAnimationComplete() {
    if (std::exchange(m_bWasSkipped, false)) return PlayAnimation(m_flipAnimationName);
    EndRunOfChain();
    Finished = true;
}

void MissionBox::SwapAnimationReady() {
    EndRunOfChain();
    UpdateSkipButton();
    UpdateMissionText(true);
    Refresh(true);
}

void MissionBox::SwapAnimationComplete() {
    UpdateMissionText(false);
    Finished = true;
}

void MissionBox::EndRunOfChain() const {
    if (MissionManager* missions = MissionManager::Instance())
        missions->ProcessEndRun(BitOfChain(m_IsChainA));
}

void MissionBox::ClaimInboxPrize() {
    // The tutorial shows the player where to claim the first prize.
    if (!IsCompleted() || FTUEManager::IsPhaseActive(FTUEManager::Phase::FTUE_Inbox_First_Prize)) return;
    // Copied, because the claims can change the profile and so the mission.
    const std::vector<InboxManager::InboxItem> prizes = m_mission->InboxItemsRewarded();
    const bool wasVip = VipManager::IsVip();
    bool hasClaimed = false;
    for (const InboxManager::InboxItem& prize : prizes) {
        // The player may have claimed it in the inbox, or it cannot be granted yet.
        if (!InboxManager::ClaimPrize(prize)) continue;
        if (ProgressLadderManager::IsAtEnd() && prize.ProductId == Vendor::ProductNames::XPProductName)
            continue;
        if (!hasClaimed) m_onClaimed.Raise();
        MergedString = Format("{0} - {1}", prize.GetTitleString(), prize.GetDescriptionString());
        RevealPrizes(wasVip, std::exchange(hasClaimed, true));
    }
}

} // namespace Zephrun
