#include "core/events/PQEventDispatch.h"
#include "core/log/PQOutput.h"
#include "core/values/Wrapping.h"
#include "platform/text/Format.h"
#include "platform/text/Parse.h"
#include "profile/PlayerStateDictionary.h"
#include "profile/PlayerStateRanges.h"
#include "profile/PlayerStateWriter.h"
#include "profile/PlayerStats.h"
#include "publisher/events/MarovoSDKEvent.h"
#include "publisher/legal/AgeLimitManager.h"
#include "publisher/session/MarovoSDKUtil.h"

namespace Zephrun {

bool PlayerState::IsCompatible(const PlayerStateDictionary& profile) {
    const auto version = ParseNumber<int32_t>(profile.ExtractData("ProfileDevelopmentVersion"));
    return version.value_or(CurrentDevelopmentVersion) == CurrentDevelopmentVersion;
}

bool PlayerState::Submit(const PlayerStateDictionary& dictionary) {
    const auto state = std::make_shared<PlayerState>();
    state->Read(dictionary);
    state->CorrectTimes({}); // only limits them to the present
    Live() = state;
    // Every writer copies the statistics totals into the profile, so load this profile's totals before the
    // first writer opens.
    if (PlayerStats* statistics = PlayerStats::Instance()) statistics->GetValuesFromPlayerState();

    if (state->ProfileAPIVersion == 0)
        state->Create();
    else
        state->Migrate();
    state->ConvertAgeToRange();

    PQEventDispatch::GenerateEvent(EventNames::PlayerStatePreLoadCompleteCheck, *state);
    PQEventDispatch::GenerateEvent(EventNames::PlayerStateLoadComplete, *state);
    MarovoSDKEvent::Instance().CreateEventData(
        static_cast<int32_t>(MarovoSDKUtil::ConvertDateTimeToUtc(state->FirstPlayedDate)));
    return state->ProfileDevelopmentVersion == CurrentDevelopmentVersion;
}

// A missing or damaged version number is treated as the current version. Leaving it at 0 would replace the
// player's possessions with the starting values, or wipe the save.
void PlayerState::Read(const PlayerStateDictionary& dictionary) {
    const PlayerStateDictionary::Dictionary& pairs = dictionary.getDictionary();
    if (pairs.contains("ProfileAPIVersion")) ProfileAPIVersion = CurrentAPIVersion;
    ProfileDevelopmentVersion = CurrentDevelopmentVersion;
    PlayerStateDictionary::ToPlayerState(dictionary, *this);
    if (ProfileAPIVersion < 0) {
        PQOutput::LogError(Format("Unknown profile format {0}; using the current format", ProfileAPIVersion));
        ProfileAPIVersion = CurrentAPIVersion;
    }
    PlayerStateRanges::Apply(*this);
}

// If the machine was rebooted before the correction, a stamp can be wrong by less than the whole amount. That
// must not cost the player anything: what lasts for a time then counts as late as possible, and what returns
// after a time as early as possible. Nothing returns more often than the real time allows, because the clock
// had not counted the time for which the machine was off.
void PlayerState::CorrectTimes(const TimeCorrection& correction) {
    const DateTime now = PQTime::Now();
    const auto correct = [&](DateTime since, std::initializer_list<DateTime*> stamps) {
        for (DateTime* const stamp : stamps) {
            if (*stamp == DateTime()) continue; // never
            // Older versions stored some of them in local time.
            if (stamp->GetKind() == DateTime::Kind::Local) *stamp = stamp->ToUtc();
            if (*stamp >= since) *stamp = *stamp + correction.Amount;
            *stamp = std::min(*stamp, now);
        }
    };
    correct(correction.Since,
            {&FirstPlayedDate, &VipSubscriptionDate, &FirstEventPlayTime, &PlayersAgeDateSet.CurrentTime,
             &LastDemoViewedDate.CurrentTime, &TurboChargeAquiredTime.CurrentTime});
    correct(correction.SinceBoot, {&LastWatchedTicketAd, &LastSpriteDropRefresh.CurrentTime,
                                   &LastClaimDate.CurrentTime, &LastDaySpawnedKRR.CurrentTime});
    // After a reboot, each refilled ticket has moved this stamp on, but the time for which the machine was
    // off has not brought any tickets yet.
    const bool isFirstBoot = correction.SinceBoot == DateTime();
    correct(isFirstBoot ? DateTime() : now, {&LastTicketRefresh});
}

void PlayerState::Create() {
    PlayerStateWriter writer{std::string(CreationTransactionName)};
    PQEventDispatch::GenerateEvent(EventNames::PlayerStateCreated, writer);
    SetFirstPlayedDate();
    ProfileAPIVersion = CurrentAPIVersion;
    ProfileDevelopmentVersion = CurrentDevelopmentVersion;
    writer.Dispose();
}

void PlayerState::SetFirstPlayedDate() {
    if (FirstPlayedDate == DateTime()) FirstPlayedDate = PQTime::Now();
}

// Migrates one format version at a time, each in its own transaction.
void PlayerState::Migrate() {
    while (ProfileAPIVersion < CurrentAPIVersion) {
        PlayerStateWriter writer{std::string(MigrationTransactionName)};
        writer.MarkAsMigrationWriter();
        const int32_t newVersion = ProfileAPIVersion + 1;
        PQEventDispatch::GenerateEvent(EventNames::PlayerStateMigrated, writer, *this, newVersion);
        if (newVersion == 8) MigrateStorePriceChanges();
        ProfileAPIVersion = newVersion;
        writer.Dispose();
    }
}

// Format 8 raised all premium ring prices, so the balances are scaled up. The factors differ on purpose.
void PlayerState::MigrateStorePriceChanges() {
    KorrinRingsPurchased = WrappingMultiply(KorrinRingsPurchased, 8);
    KorrinRingsFree = WrappingMultiply(KorrinRingsFree, 6);
    ShowStorePricesMigrationDialog = true;
}

// Older versions stored an exact age instead of a range.
void PlayerState::ConvertAgeToRange() const {
    if (PlayersAge < 1 || PlayersAgeRangeMin >= 0 || PlayersAgeRangeMax >= 0) return;
    int32_t min;
    int32_t max;
    if (!AgeLimitManager::ConvertPlayerAgeToRange(PlayersAge, min, max))
        PQOutput::LogError(Format("We could not convert player's age {0}!", PlayersAge));
    PlayerStateWriter writer("setting players age range");
    writer.PlayerState.SetPlayersAgeRange(min, max);
    PQEventDispatch::GenerateEvent(EventNames::PlayersAgeRangeSet, writer);
    writer.Dispose();
}

} // namespace Zephrun
