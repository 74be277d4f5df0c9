/*
 * Changes rings, score multiplier and XP in the player's profile by amounts set on each button. A
 * press opens a writer, makes the edits and, for XP, then raises an event so that listeners can
 * catch up. The XP edits also keep the amount that the ladder has animated in step with the real
 * XP.
 */
#include "debug/menu/profile/ProgressHandlers.h"

#include "core/events/PQEventDispatch.h"
#include "profile/PlayerStateWriter.h"
#include "profile/ladder/ProgressLadderManager.h"
#include "store/Vendor.h"

namespace Zephrun {

DESCRIBE(DebugGainRingsHandler, DebugButton, m_ringsToGive, m_korrinRingsToGive, m_addKavumBoost)
DESCRIBE(DebugModifyGM, DebugButton, GlobalMultiplier, m_modifyAmount)
DESCRIBE(DebugModifyXP, DebugButton, XP, Level, m_modifyAmount)
DESCRIBE(DebugResetAllXP, DebugButton)

void DebugGainRingsHandler::Click() {
    PlayerStateWriter writer("Debug Add Rings");
    const auto grant = [&writer](std::string_view product, int32_t count) {
        // A count of 0 grants nothing, so one button can give just some of the rewards.
        if (count != 0)
            Vendor::RewardContent(Vendor::RewardContext(product, count), writer, nullptr, "ViaDebug");
    };
    grant(Vendor::ProductNames::GoldRingProductName, m_ringsToGive);
    grant(Vendor::ProductNames::KorrinRingProductName, m_korrinRingsToGive);
    grant(Vendor::ProductNames::VIPModePaidFirstTimeProductName, m_addKavumBoost ? 1 : 0);
    writer.Dispose();
}

// --- The multiplier ---

void DebugModifyGM::Click() {
    NonCriticalPlayerStateWriter writer;
    // A negative amount lowers the multiplier: 1.5 with -2 gives -0.5, which is stored as 0.
    const float multiplier = GlobalMultiplier() + static_cast<float>(m_modifyAmount);
    writer.PlayerState.SetGlobalMultiplier(std::max(multiplier, 0.0f)); // scores must not become negative
}

float DebugModifyGM::GlobalMultiplier() const {
    const PlayerState* profile = PlayerState::Instance();
    return profile ? profile->GlobalMultiplier : 0;
}

// --- XP ---

void DebugModifyXP::Click() {
    NonCriticalPlayerStateWriter writer;
    writer.PlayerState.AddXP(m_modifyAmount);
    const int32_t shownXP = writer.PlayerState.Instance().ProgressLadderAnimatedXPAmount;
    // The shown XP must not exceed the real XP. Taking 100 from 500 with 450 shown lowers both to
    // 400; adding 100 leaves 450 shown, so the gain can still be animated.
    writer.PlayerState.SetProgressLadderAnimatedXPAmount(std::min(XP(), shownXP));
    writer.Dispose();
    PQEventDispatch::GenerateEvent(EventNames::DebugXPValueTweaked);
}

int32_t DebugModifyXP::XP() const {
    const PlayerState* profile = PlayerState::Instance();
    return profile ? profile->XP : 0;
}

int32_t DebugModifyXP::Level() const {
    const PlayerState* profile = PlayerState::Instance();
    // Shown levels begin at 1, so 0 means that there is no profile.
    return profile ? ProgressLadderManager::GetShownLevelForXp(profile->XP) : 0;
}

void DebugResetAllXP::Click() {
    PlayerStateWriter writer("DebugResetAllXP");
    writer.PlayerState.SetXP(0);
    writer.PlayerState.SetProgressLadderFirstXPAmount(0);
    writer.PlayerState.SetProgressLadderAnimatedXPAmount(0);
    writer.Dispose();
    // Announces the reset as if a profile had been loaded, after the writer is closed.
    PQEventDispatch::GenerateEvent(EventNames::PlayerStateLoadComplete, *PlayerState::Instance());
}

} // namespace Zephrun
