/*
 * Decides by chance which power-ups and ring bundles appear, and limits and pays out the premium
 * rings. Each roll lays percentages end to end and sees where a random number falls. Premium rings
 * are counted when they spawn, despawn and are collected, and these counts close their band once a
 * cap is reached. The collected ones stay unpaid until a death or the end of the run banks them,
 * together with the day's count. That count starts again when a day has passed by trusted time.
 */
#include "content/placeables/PowerUpManager.h"

#include "core/events/PQEventDispatch.h"
#include "platform/objects/Random.h"
#include "presentation/tutorial/FTUEManager.h"
#include "profile/PlayerStateWriter.h"
#include "profile/PlayerStats.h"
#include "profile/SpriteInventory.h"
#include "shell/flow/GameFlow.h"
#include "store/Vendor.h"
#include "track/builder/TracksManager.h"

namespace Zephrun {
namespace {

// The share of a roll from 0 to 100 that yields one type of power-up.
struct ChanceBand {
    PowerUp::Type Type;
    float Percent;
    bool IsIncluded = true; // by a random placement's flags
};

// The bands follow each other from 0. A roll beyond the last one yields nothing.
std::optional<PowerUp::Type> RollBands(std::span<const ChanceBand> bands) {
    const float roll = Random::Range(0.0f, 100.0f);
    float end = 0;
    for (const ChanceBand& band : bands) {
        end += band.Percent;
        // With bands of 10, 0 and 20, a roll of 10 passes the first two and picks the third, since
        // its end is 30. The strict comparison means that a band of 0 is never picked. If the sum
        // exceeds 100, the last bands lose their share.
        if (roll < end) return band.Type;
    }
    return std::nullopt;
}

bool IsMaximumChanceSpriteEquipped() {
    SpriteInstance* instance;
    return SpriteInventory::GetEquippedBehaviour<IncreasePowerupChancesMax>(instance) != nullptr;
}

// The premium rings that are not paid yet.
constexpr auto unpaidKRR = PlayerStats::Stat::KRRCollected_BetweenRevives;

} // namespace

DESCRIBE(PowerUpManager, MonoSingleton<PowerUpManager>, m_basePowerUpChancePercent, m_krrBaseChancePercent,
         m_ringsBigBundleChancePercent, m_ringsSmallBundleChancePercent, m_krrMaxPerRun, m_krrMaxPerSession,
         m_krrMaxPerDay, Event_ResetRunning, Event_StartRunning, Event_EndRunning, Event_OnPlayerDeath,
         Event_PlayerStateLoadComplete)

void PowerUpManager::OnCreate() {
    MonoSingleton::OnCreate();
    // A starting value until the loaded player state replaces it.
    m_lastDaySpawnedKRR = PQTime::GetCurrentTime();
}

void PowerUpManager::OnStart() {
    constexpr auto highest = PQEventDispatch::Priority::Highest;
    PQEventDispatch::RegisterInterest(EventNames::ResetRunning, this);
    PQEventDispatch::RegisterInterest(EventNames::StartRunning, this);
    PQEventDispatch::RegisterInterest(EventNames::EndRunning, this);
    PQEventDispatch::RegisterInterest(EventNames::PlayerStateLoadComplete, this, highest);
    PQEventDispatch::RegisterInterest(EventNames::OnPlayerDeath, this, highest);
}

void PowerUpManager::OnDestroy() {
    MonoSingleton::OnDestroy();
    PQEventDispatch::UnregisterAllInterests(this);
}

// --- The rolls ---

std::optional<PowerUp::Type> PowerUpManager::PickRandomPowerUp(bool isMainTrack,
                                                               const PowerUp& source) const {
    using enum PowerUp::Type;
    const bool isRandom = source.PowerUpType() == RandomPowerUp;
    const bool hasMaximumChance = IsMaximumChanceSpriteEquipped();
    // With this companion a fixed placement always gets its own type, even one that has no band
    // below.
    if (hasMaximumChance && !isRandom) return source.PowerUpType();

    // The base chance plus the equipped companion's bonus, or plus 0 without one.
    const auto chance = [this](auto extra) {
        return m_basePowerUpChancePercent + SpriteInventory::GetEquippedFactor(extra, 0.0f);
    };
    // Where Grapplex is not allowed its band has no width, and Magnet's band starts at 0 instead.
    const bool allowsGrapplex =
        isMainTrack && TracksManager::Instance()->CanSpawnGrapplex() && !FTUEManager::ShowJunctionTutorial();
    std::array<ChanceBand, 4> bands{{
        {Grapplex, allowsGrapplex ? chance(&GrapplexChanceBehaviour::GetExtraChance) : 0,
         source.RandomIncludesGrapplex()},
        {Magnet, chance(&RingMagnetChanceBehaviour::GetExtraChance), source.RandomIncludesMagnet()},
        {Shield, chance(&ShieldChanceBehaviour::GetExtraChance), source.RandomIncludesShield()},
        {ScoreDoubler, chance(&TwoTimesMultiplierChanceBehaviour::GetFrequencyFactor),
         source.RandomIncludesScoreDoubler()},
    }};
    // A fixed placement rolls against all four bands and ignores the inclusion flags.
    // CanSpawnNoRandomPowerUp then compares the result with its type.
    if (!isRandom) return RollBands(bands);

    const auto included = static_cast<float>(std::ranges::count(bands, true, &ChanceBand::IsIncluded));
    for (ChanceBand& band : bands) {
        if (!band.IsIncluded) band.Percent = 0;
        // The bands that are left share the whole range: with two included, each gets 50 and the
        // roll practically always yields something. A band of 0 stays 0 but is still counted if
        // its flag is set, so with all four included and Grapplex not allowed, the others get 25
        // each and a roll from 75 up yields nothing. If none is included, the division is not
        // reached.
        if (hasMaximumChance && band.Percent != 0) band.Percent = 100 / included;
    }
    return RollBands(bands);
}

std::optional<PowerUp::Type> PowerUpManager::PickKRROrBundles() {
    using enum PowerUp::Type;
    // Has to come before the cap is checked, or yesterday's count could still block premium rings.
    StartNewDayIfDue();
    // With chances of 5, 20 and 30, a roll of 10 gives RingsLarge, whose band runs from 5 to 25.
    // Once the cap is reached that band runs from 0 to 20, so the freed share goes to no spawn and
    // not to the bundles.
    const ChanceBand bands[] = {{KorrinRing, IsKRRCapReached() ? 0 : m_krrBaseChancePercent},
                                {RingsLarge, m_ringsBigBundleChancePercent},
                                {RingsSmall, m_ringsSmallBundleChancePercent}};
    return RollBands(bands);
}

bool PowerUpManager::CanSpawnNoRandomPowerUp(PowerUp::Type newType, bool isMainTrack, const PowerUp& source) {
    using enum PowerUp::Type;
    const PowerUp::Type type = source.PowerUpType();
    const bool isPremiumRoll =
        type == RingsSmall || type == RingsLarge || type == RandomKRRorRingBundles || type == KorrinRing;
    // A fixed type appears only if the roll happens to pick exactly that type. A RingsLarge
    // placement stays empty when the roll gives RingsSmall, so the placement's chance is the width
    // of its own band.
    return (isPremiumRoll ? PickKRROrBundles() : PickRandomPowerUp(isMainTrack, source)) == newType;
}

// --- Premium rings ---

void PowerUpManager::KRRSpawned() {
    if (PowerUpManager* manager = Instance()) ++manager->m_numKRRSOnTrack;
}

// "ResetRunning" zeroes the count, and the previous run's track may despawn its premium rings after that.
void PowerUpManager::KRRDespawned() {
    if (PowerUpManager* manager = Instance(); manager && manager->m_numKRRSOnTrack > 0)
        --manager->m_numKRRSOnTrack;
}

void PowerUpManager::KRRCollected() {
    PlayerStats::IncreaseStatBy(PlayerStats::GenericStat::KRRCollected, 1);
    if (PowerUpManager* manager = Instance()) ++manager->m_numKRRCollectedToday;
}

// Rings on the track count as if they were collected, because the runner may still take them. With
// a limit of 3 for each run, 2 collected and 1 on the track close the band. With a daily limit of
// 10 and 2 on the track, it closes at 8 collected today.
bool PowerUpManager::IsKRRCapReached() const {
    return m_numKRRSOnTrack + PlayerStats::GetStat(PlayerStats::Stat::KRRCollected_Run) >= m_krrMaxPerRun ||
           m_numKRRSOnTrack + PlayerStats::GetStat(PlayerStats::Stat::KRRCollected_Session) >=
               m_krrMaxPerSession ||
           m_numKRRCollectedToday >= m_krrMaxPerDay - m_numKRRSOnTrack;
}

// Only the server's time starts a new day, so changing the device clock gains nothing.
void PowerUpManager::StartNewDayIfDue() {
    const PQTime::PQDateTime now = PQTime::GetCurrentTime();
    if (!now.IsTrustedTime) return;
    // The server may have set the clock back since.
    m_lastDaySpawnedKRR.CurrentTime = std::min(m_lastDaySpawnedKRR.CurrentTime, now.CurrentTime);
    const TimeSpan elapsed = now.CurrentTime - m_lastDaySpawnedKRR.CurrentTime;
    // A day is 24 hours after the stored time, not a change of date: after 18:00, the next day
    // starts at 18:00. If the stored time was not trusted, the first trusted one starts a new day
    // at once.
    if (m_lastDaySpawnedKRR.IsTrustedTime && elapsed < std::chrono::days(1)) return;
    m_lastDaySpawnedKRR = now;
    m_numKRRCollectedToday = 0;
}

// With nothing unpaid this writes nothing, while BankKorrinRings saves the day and its count even
// then.
void PowerUpManager::BankNewKorrinRings(PlayerStateWriter& writer) {
    if (PlayerStats::GetStat(unpaidKRR) > 0) BankKorrinRings(writer);
}

void PowerUpManager::BankKorrinRings(PlayerStateWriter& writer) {
    // Read before the statistic is reset below; the reset keeps the next death or end of run from
    // paying the same rings again.
    const auto count = static_cast<int32_t>(PlayerStats::GetStat(unpaidKRR));
    Vendor::RewardContent(Vendor::RewardContext(Vendor::ProductNames::KorrinRingProductName, count), writer,
                          nullptr, "KRRCollected");
    // Not every revive clears the statistic, and the player can also quit after a death.
    if (PlayerStats* stats = PlayerStats::Instance()) stats->ResetStat(unpaidKRR);
    // The day and its count are saved through the same writer as the reward, so a restart does not
    // reopen the daily cap.
    writer.PlayerState.SetLastDataSpawnedKRR(m_lastDaySpawnedKRR);
    writer.PlayerState.setNumKRRCollectedToday(m_numKRRCollectedToday);
}

// --- Events ---

void PowerUpManager::Event_ResetRunning() { m_numKRRSOnTrack = 0; }

// The rolls for premium rings check the day too, so a run that lasts past the limit also gets its
// new day.
void PowerUpManager::Event_StartRunning() { StartNewDayIfDue(); }

// A run that ends by a death has paid at that death, but the end of the game can also complete a run.
void PowerUpManager::Event_EndRunning(PlayerStateWriter& writer, const std::string& reason) {
    reason == GameFlow::EndReason::Completed ? BankNewKorrinRings(writer) : BankKorrinRings(writer);
}

void PowerUpManager::Event_OnPlayerDeath(PlayerStateWriter& writer) { BankKorrinRings(writer); }

// Replaces the values set in OnCreate and anything counted since, so the saved count applies to
// the daily cap.
void PowerUpManager::Event_PlayerStateLoadComplete(const PlayerState& state) {
    m_lastDaySpawnedKRR = state.LastDaySpawnedKRR;
    m_numKRRCollectedToday = state.NumKRRCollectedToday;
}

} // namespace Zephrun
