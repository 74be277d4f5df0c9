/*
 * Applies clock corrections to the live profile, wipes the profile for a fresh start, and measures
 * play sessions. The wipe runs as a routine, because it has to wait until the property store can
 * save. The session length passes from one run of the game to the next through two saved
 * timestamps: TrackSessionTime keeps moving the end forward, and SendDurationTime reports the
 * distance between them before it replaces the start.
 */
#include "profile/PlayerStateManager.h"

#include "core/save/PQPropertyStore.h"
#include "core/values/Wrapping.h"
#include "profile/PlayerStateWriter.h"
#include "publisher/events/MarovoSDKEvent.h"
#include "publisher/legal/ZephrunLegalPlugin.h"
#include "publisher/session/MarovoSDKUtil.h"
#include "server/ServerDispatch.h"
#include "store/Vendor.h"
#include "track/builder/TracksManager.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/MenuSystem.h"

namespace Zephrun {

// What was bought or won by the wrong clock then still lasts its full time.
void PlayerStateManager::Event_GameTimeCorrected(const TimeCorrection& correction) {
    if (!PlayerState::Instance()) return;
    // The corrected times alone are not worth an upload.
    if (!HasTransactionsPending()) {
        NonCriticalPlayerStateWriter().PlayerState.CorrectTimes(correction);
        return;
    }
    PlayerStateWriter writer("GameTimeCorrected");
    writer.PlayerState.CorrectTimes(correction);
    writer.Dispose();
}

void PlayerStateManager::Event_GameTimeSetBack() {
    if (PlayerState::Instance()) NonCriticalPlayerStateWriter().PlayerState.CorrectTimes({});
}

void PlayerStateManager::ResetPlayerState() {
    DropTransactions();
    // The lost payments wait in a local variable while the store is reset and return before Save,
    // because Event_OnPropertyStoreSave writes m_lostPayments as it finds it.
    std::vector<IAPTransactionInfo> payments = std::move(m_lostPayments);
    PQPropertyStore::Reset();
    m_lostPayments = std::move(payments);
    PQPropertyStore::Save();
}

RoutineHandle PlayerStateManager::DebugClearEntirePlayerState() {
    return StartRoutine(ClearEntirePlayerState(/*onServerToo*/ true));
}

Routine PlayerStateManager::ClearEntirePlayerState(bool onServerToo) {
    while (!PQPropertyStore::CanSave()) co_await NextFrame();
    PQPropertyStore::DebugWipeSaveFile();
    if (onServerToo)
        PQPropertyStore::Reset();
    else
        ResetPlayerState();

    PlayerStateWriter writer("Debug reset");
    Vendor::RewardContent(Vendor::RewardContext(Vendor::ProductNames::GoldRingProductName), writer, nullptr,
                          "DebugReset");
    writer.Dispose();

    if (onServerToo) ServerDispatch::DebugAutoSelectDeviceInConflict();
    // An incompatible save is detected at startup, before the track exists.
    if (TracksManager* tracks = TracksManager::Instance()) tracks->ResetTrack(0, {}, true);
    MenuSystem::Instance()->MoveToPage(MenuPageIdentifier::splash);
    ZephrunLegalPlugin::DeleteSaveData();
}

void PlayerStateManager::SendDurationTime() {
    // Equal times leave nothing to report, as on a first start with both at 0. With a start of
    // 1000 and an end of 1600, the event carries 600 seconds.
    if (m_PlayerSessionStartTime < m_PlayerSessionDurationTime) {
        PlayerState::UpdataMarovoSDKEventData();
        const auto seconds =
            static_cast<int32_t>(WrappingSubtract(m_PlayerSessionDurationTime, m_PlayerSessionStartTime));
        const MarovoSDKEvent& events = MarovoSDKEvent::Instance();
        events.SendEventData(MarovoSessionDurationEventData::EventId,
                             MarovoSessionDurationEventData(seconds, events.GetMarovoEventData()));
    }
    m_PlayerSessionStartTime = MarovoSDKUtil::ConvertDateTimeToUtc(Time::UtcNow());
    StartRoutine(TrackSessionTime());
}

// Counted by the uptime, because the player can set the device's clock during the session.
Routine PlayerStateManager::TrackSessionTime() {
    const TimeSpan start = Time::Uptime();
    while (true) {
        // The end is recomputed from the fixed start, not incremented, so late wake-ups add no
        // error: a start of 1000 and 12.7 seconds of uptime give 1012.
        m_PlayerSessionDurationTime =
            m_PlayerSessionStartTime +
            std::chrono::duration_cast<std::chrono::seconds>(Time::Uptime() - start).count();
        co_await Seconds(5);
    }
}

} // namespace Zephrun
