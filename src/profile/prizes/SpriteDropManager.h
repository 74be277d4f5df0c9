#pragma once

#include "core/systems/MonoSingleton.h"
#include "core/time/PQTime.h"

namespace Zephrun {

class PlayerState;
class PlayerStateWriter;
class SpriteInstance;

// Gives the player a companion sprite each time a fixed wait has passed. The sprite is drawn in advance, and
// a notice in the inbox announces it. Only the start of the wait is saved.
class SpriteDropManager : public MonoSingleton<SpriteDropManager> {
    REFLECTED
public:
    // --- The wait ---

    // Seconds; shorter for members.
    float CurrentRefreshTime() const;
    float VipRefreshTime() const { return m_vipSpriteDropRefreshTimeInSeconds; }
    // How much less a member waits.
    TimeSpan VipTimeReduction() const;
    bool IsSpriteDropReady() const;
    // Negative once the drop is ready, and 0 if no wait has ever begun.
    TimeSpan GetTimeUntilNextSpriteDrop() const;
    // True if the game's clock is trusted now, or was when the wait began.
    static bool IsTimeTrusted();
    // The index of the price for opening the drop early. The price falls as the wait passes.
    int32_t GetCurrentPurchaseIndex() const;
    // For developers.
    void DecreaseSpriteDropTime(TimeSpan amount) const;

    // --- The sprite ---

    // The sprite of the next drop. Null if none could be drawn; the store then draws one for the grant.
    const std::shared_ptr<SpriteInstance>& AwardedSprite() const { return m_awardedSprite; }
    // Draws the next sprite and starts the next wait. Call it in the transaction that grants the current one.
    void SetupNewSpriteDrop(PlayerStateWriter& writer);
    // Replaces the sprite by the one that the tutorial hands out.
    void SetupFTUESpriteDrop(bool durable);

protected:
    void OnStart() override;
    void OnFrame() override;

private:
    void Event_PlayerStateCreated(PlayerStateWriter& writer);
    void Event_PlayerStateLoadComplete(const PlayerState& state);
    Routine PickSpriteOnceLoaded();
    void PickRandomSpriteReward();
    static void RestartSpriteDropTimer(const PQTime::PQDateTime& start, PlayerStateWriter& writer);
    static void RemoveInboxMessage();
    static void SendInboxMessage();

    float m_spriteDropRefreshTimeInSeconds = 420;
    float m_vipSpriteDropRefreshTimeInSeconds = 240;
    std::vector<int32_t> m_priceThresholdsInMinutes; // ascending; one for each price
    std::shared_ptr<SpriteInstance> m_awardedSprite;
    bool m_sentInboxMessage = false;         // this drop's notice has been handled
    bool m_shouldRemoveInboxMessage = false; // the previous drop's notice may still be there
};

} // namespace Zephrun
