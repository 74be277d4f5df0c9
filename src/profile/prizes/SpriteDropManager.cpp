#include "profile/prizes/SpriteDropManager.h"

#include "content/sprites/SpriteDatabase.h"
#include "core/events/PQEventDispatch.h"
#include "presentation/tutorial/FTUEManager.h"
#include "profile/PlayerStateWriter.h"
#include "profile/SpriteInventory.h"
#include "profile/inbox/InboxManager.h"
#include "shell/flow/GameFlow.h"
#include "shell/text/LanguageStringIdentifier.h"
#include "store/vip/VipManager.h"
#include "ui/pages/PageIdentifiers.h"

namespace Zephrun {

DESCRIBE(SpriteDropManager, MonoSingleton<SpriteDropManager>, m_spriteDropRefreshTimeInSeconds,
         m_vipSpriteDropRefreshTimeInSeconds, m_priceThresholdsInMinutes, Event_PlayerStateCreated,
         Event_PlayerStateLoadComplete)

namespace {

TimeSpan ToTimeSpan(float seconds) {
    return std::chrono::duration_cast<TimeSpan>(std::chrono::duration<double>(seconds));
}

// Returns the start of the wait, or nothing if there is no profile or no wait has ever begun.
std::optional<PQTime::PQDateTime> SpriteDropWaitStart() {
    const PlayerState* profile = PlayerState::Instance();
    if (!profile || profile->LastSpriteDropRefresh.CurrentTime == DateTime()) return std::nullopt;
    return profile->LastSpriteDropRefresh;
}

} // namespace

void SpriteDropManager::OnStart() {
    PQEventDispatch::RegisterInterest(EventNames::PlayerStateCreated, this);
    PQEventDispatch::RegisterInterest(EventNames::PlayerStateLoadComplete, this);
}

void SpriteDropManager::Event_PlayerStateCreated(PlayerStateWriter& writer) {
    writer.PlayerState.SetLastSpriteDropRefresh(PQTime::GetCurrentTime());
}

void SpriteDropManager::Event_PlayerStateLoadComplete(const PlayerState&) {
    StartRoutine(PickSpriteOnceLoaded());
}

Routine SpriteDropManager::PickSpriteOnceLoaded() {
    while (SpriteDatabase::IsNull() || !SpriteDatabase::Instance()->IsLoaded()) co_await NextFrame();
    PickRandomSpriteReward();
}

// --- The wait ---

float SpriteDropManager::CurrentRefreshTime() const {
    return VipManager::IsVip() ? m_vipSpriteDropRefreshTimeInSeconds : m_spriteDropRefreshTimeInSeconds;
}

TimeSpan SpriteDropManager::VipTimeReduction() const {
    return ToTimeSpan(m_spriteDropRefreshTimeInSeconds - m_vipSpriteDropRefreshTimeInSeconds);
}

bool SpriteDropManager::IsSpriteDropReady() const { return GetTimeUntilNextSpriteDrop() < TimeSpan(); }

TimeSpan SpriteDropManager::GetTimeUntilNextSpriteDrop() const {
    const auto start = SpriteDropWaitStart();
    if (!start) return {};
    return start->CurrentTime + ToTimeSpan(CurrentRefreshTime()) - PQTime::Now();
}

bool SpriteDropManager::IsTimeTrusted() {
    const auto start = SpriteDropWaitStart();
    return PQTime::IsTrustedTime() || (start && start->IsTrustedTime);
}

int32_t SpriteDropManager::GetCurrentPurchaseIndex() const {
    const TimeSpan left = GetTimeUntilNextSpriteDrop();
    for (auto index = static_cast<int32_t>(m_priceThresholdsInMinutes.size()) - 1; index > 0; --index) {
        if (left >= std::chrono::minutes(m_priceThresholdsInMinutes[index])) return index;
    }
    return 0;
}

void SpriteDropManager::DecreaseSpriteDropTime(TimeSpan amount) const {
    PQTime::PQDateTime start = SpriteDropWaitStart().value_or(PQTime::GetCurrentTime());
    start.CurrentTime = start.CurrentTime - amount;
    PlayerStateWriter writer("DecreaseSpriteDropTime");
    writer.PlayerState.SetLastSpriteDropRefresh(start);
    writer.Dispose();
}

void SpriteDropManager::RestartSpriteDropTimer(const PQTime::PQDateTime& start) {
    PlayerStateWriter writer("RefreshSpriteDrop");
    RestartSpriteDropTimer(start, writer);
    writer.Dispose();
}

void SpriteDropManager::RestartSpriteDropTimer(const PQTime::PQDateTime& start, PlayerStateWriter& writer) {
    writer.PlayerState.SetLastSpriteDropRefresh(start);
    PQEventDispatch::GenerateEvent(EventNames::OnSpriteDropRefresh);
}

// --- The sprite ---

void SpriteDropManager::SetupNewSpriteDrop(PlayerStateWriter& writer) {
    PickRandomSpriteReward();
    RestartSpriteDropTimer(PQTime::GetCurrentTime(), writer);
}

void SpriteDropManager::PickRandomSpriteReward() {
    m_awardedSprite = SpriteInventory::CreateRandomSpriteInstance();
    m_sentInboxMessage = false;
    m_shouldRemoveInboxMessage = true;
}

void SpriteDropManager::SetupFTUESpriteDrop(bool durable) {
    m_awardedSprite = SpriteInventory::CreateSpriteInstance(
        durable ? SpriteDatabase::GetDurableFTUESprite() : SpriteDatabase::GetCosumeableFTUESprite());
}

// --- The notice in the inbox ---

void SpriteDropManager::OnFrame() {
    MonoSingleton::OnFrame();
    // Each change saves the profile, which would delay a frame of a run.
    if (!PlayerState::Instance() || GameFlow::RunInProgress()) return;
    // A profile from before there were drops.
    if (!SpriteDropWaitStart()) {
        PlayerStateWriter writer("SpriteDropManagerUpdate");
        SetupNewSpriteDrop(writer);
        writer.Dispose();
    }
    if (std::exchange(m_shouldRemoveInboxMessage, false)) RemoveInboxMessage();
    if (!m_sentInboxMessage && IsSpriteDropReady() && !FTUEManager::IsFTUEActive()) {
        m_sentInboxMessage = true;
        SendInboxMessage();
    }
}

void SpriteDropManager::RemoveInboxMessage() {
    if (InboxManager::IsNull()) return;
    const int32_t index = InboxManager::FindItemLinkedToMenuPage(MenuPageIdentifier::sprite_drop);
    if (index >= 0) InboxManager::ClaimPrize(InboxManager::GetItem(index));
}

void SpriteDropManager::SendInboxMessage() {
    if (InboxManager::IsNull() ||
        InboxManager::FindItemLinkedToMenuPage(MenuPageIdentifier::sprite_drop) >= 0)
        return;
    InboxManager::AddItem(LanguageStringIdentifier::INBOX_SPRITE_DROP_TITLE,
                          LanguageStringIdentifier::INBOX_SPRITE_DROP_DESC, MenuPageIdentifier::sprite_drop);
}

} // namespace Zephrun
