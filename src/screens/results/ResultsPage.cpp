#include "screens/results/ResultsPage.h"

#include "platform/drawing/pictures/Picture.h"
#include "profile/PlayerStats.h"
#include "profile/SpriteInventory.h"
#include "profile/missions/MissionManager.h"
#include "runner/character/CharacterLoader.h"
#include "screens/events/RankingPrizeBoxEntry.h"
#include "screens/leaderboards/LeaderboardController.h"
#include "screens/results/ResultsRunState.h"
#include "server/ServerDispatch.h"
#include "shell/flow/GameFlow.h"
#include "store/Vendor.h"
#include "store/events/EventsController.h"
#include "ui/binding/IntCounter.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/DialogSystem.h"
#include "ui/stacks/MenuSystem.h"

namespace Zephrun {

DESCRIBE(ResultsPage, MenuPage, ResetCounters, StartCounters, SkipCounters, GotoNextScreen,
         ShowFriendsLeaderboard, WatchAdvertToDoubleRings, ScoreValue, ScoreValueFromDistance,
         ScoreValueFromEnemies, ScoreValueFromCombo, ScoreValueFromOthers, PreviousBestScore,
         BestScoreDisplay, IsNewBestScore, DistanceValueAsString, ScoreCounterValue, MultiplierNeeded,
         GlobalMultiplier, GlobalMultiplierAsPercentageString, HasLevelMultiplier,
         GlobalMultiplierAsMultiplier, RunMultiplierAsString, PlayerLevel, PlayerLevelAsString, RingsValue,
         PreviousRingsValue, RingsBankedValue, KRRThisRun, DidCollectRings, CanWatchAdvertToDoubleRings,
         IsMultiplierSpriteUsed, SpriteMultiplierImage, SpriteMultiplierColor, SpriteMultiplierValue,
         SpriteMultiplierValueAsPercentageString, IsRingsSpriteUsed, SpriteRingsImage, SpriteRingsColor,
         SpriteRingsValue, SpriteRingsValueAsPercentageString, SpriteRingsValueAsMultiplier, IsFreeRun,
         EventTitle, EventInfo, EventGoal, EventRunScore, EventImage, HasEventProgress, EventProgress,
         EventProgressAsString, EventRank, HasEventRank, HasRisenInEvent, m_onFreeRunScores, m_onEventScores,
         m_onResetCounters, m_onStartCounters, m_onNextClicked, m_onDoubleRings, m_eventMovingObjects,
         m_eventVerticalMovingAmount, m_rankPrize)

template <class Behaviour, class Getter>
ResultsPage::SpriteBonus ResultsPage::FindSpriteBonus(Getter factor) {
    SpriteInstance* sprite;
    const Behaviour* behaviour = SpriteInventory::GetEquippedBehaviour<Behaviour>(sprite);
    if (!behaviour) return {};
    return {.IsUsed = true,
            .Image = sprite->DisplayImage(),
            .Tint = sprite->Parent().PrimaryColour(),
            .Factor = (behaviour->*factor)(sprite, false)};
}

void ResultsPage::Show(const Value& parameters) {
    m_multiplierSprite =
        FindSpriteBonus<GlobalMultiplierBehaviour>(&GlobalMultiplierBehaviour::GetExtraMultiplier);
    m_ringsSprite = FindSpriteBonus<RingMultiplierBehaviour>(&RingMultiplierBehaviour::GetMultiplier);
    MenuPage::Show(parameters);
    m_theEvent = EventsController::EventRunEnded();
    m_rankOfPrize = -1;
    PlaceEventObjects();
    (m_theEvent ? m_onEventScores : m_onFreeRunScores).Raise();
    LeaderboardController::RequestFetchFriendsLeaderboard(0);
    // The layout starts the counters when the page has opened. After a return, they would show 0 until then.
    if (!ResultsRunState::Instance().m_refreshScores) StartCounters();
}

void ResultsPage::Hide() {
    MenuPage::Hide();
    if (MenuSystem::Instance()->NextPageID() != MenuPageIdentifier::leaderboards)
        ResultsRunState::Instance().m_refreshScores = true;
}

// Takes back the offset of the last showing, so the objects do not drift if the page stays loaded.
void ResultsPage::PlaceEventObjects() {
    const float offset = m_theEvent ? m_eventVerticalMovingAmount : 0;
    const glm::vec3 movement(0, offset - std::exchange(m_appliedEventOffset, offset), 0);
    for (const Ref<Object>& object : m_eventMovingObjects) {
        if (object) object->SetLocalPosition(object->LocalPosition() + movement);
    }
}

// The server's answer may change the rank while the page is open.
void ResultsPage::OnFrame() {
    MenuPage::OnFrame();
    if (const int32_t rank = EventRank(); std::exchange(m_rankOfPrize, rank) != rank) ShowPrizeOfRank(rank);
}

void ResultsPage::ShowPrizeOfRank(int32_t rank) const {
    if (!m_rankPrize) return;
    const bool isRewarded = rank > 0 && m_theEvent->IsRankingPlaceRewarded(rank);
    m_rankPrize->Owner().SetActive(isRewarded);
    if (isRewarded) m_rankPrize->Setup(*m_theEvent, m_theEvent->CalcRewardIndexFromRank(rank - 1));
}

// --- Counters ---

void ResultsPage::ResetCounters() {
    if (ResultsRunState::Instance().m_refreshScores) m_onResetCounters.Raise();
}

void ResultsPage::StartCounters() {
    ResultsRunState& run = ResultsRunState::Instance();
    if (!run.m_refreshScores) SkipCounters();
    m_onStartCounters.Raise();
    run.m_refreshScores = false;
}

void ResultsPage::SkipCounters() {
    for (IntCounter* counter : Owner().GetAllInSubtree<IntCounter>()) counter->SkipCounter();
}

// --- Buttons ---

void ResultsPage::GotoNextScreen() {
    if (m_theEvent) CharacterLoader::SetRegularCharacterLineUp();
    MenuSystem::Instance()->MoveToPage(ChooseNextPage(), true);
    m_onNextClicked.Raise();
}

// This also ends the missions' run if it finds that none is complete.
MenuPageIdentifier ResultsPage::ChooseNextPage() const {
    const GameFlow* flow = GameFlow::Instance();
    const bool hasQuit = flow && flow->HasQuitFromRun();
    if (m_theEvent && !hasQuit && ServerDispatch::IsServerOnline()) return MenuPageIdentifier::Events_Info;
    MissionManager& missions = *MissionManager::Instance();
    if (missions.IsActive() && missions.PrepareForResults()) return MenuPageIdentifier::mission_prize;
    return MenuPageIdentifier::landing;
}

void ResultsPage::ShowFriendsLeaderboard() {
    MenuSystem::Instance()->MoveToPage(MenuPageIdentifier::leaderboards);
}

void ResultsPage::WatchAdvertToDoubleRings() {
    if (std::exchange(ResultsRunState::Instance().m_watchedAdvertToDoubleRings, true)) return;
    if (!Vendor::CanPurchaseWithIncentivisedVideoAd()) return;
    DialogSystem::Instance()->CloseAllPages();

    Vendor::PurchaseContext purchase(Vendor::ProductNames::DoubleRings);
    purchase.Quantity = static_cast<int32_t>(PlayerStats::GetStat(PlayerStats::Stat::RingsBanked_Run));
    purchase.PayWithIncentivisedAd = true;
    const Ref<ResultsPage> page = this;
    Vendor::AttemptPurchase(purchase, [page](bool success, PlayerStateWriter*, Vendor::VendorContext*) {
        ResultsRunState& run = ResultsRunState::Instance();
        if (success) {
            run.m_ringDisplayTotalMultiplier *= 2;
            if (page) page->m_onDoubleRings.Raise();
        } else {
            run.m_watchedAdvertToDoubleRings = false;
        }
        return true;
    });
}

} // namespace Zephrun
