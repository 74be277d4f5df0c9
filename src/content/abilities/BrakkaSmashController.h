#pragma once

#include "content/abilities/PendingKills.h"

namespace Zephrun {

class PlayerStateWriter;

// Brakka's ability: a slam sends out a wave that kills the enemies around him. It belongs in his object tree.
class BrakkaSmashController : public Component {
    REFLECTED
protected:
    void OnStart() override;
    void OnFrame() override;
    void OnDestroy() override;

private:
    void Event_OnGroundSlam();
    void Event_EndRunning(PlayerStateWriter&, const std::string&) { m_kills.Clear(); }

    float m_affectDistance = 15;
    float m_affectWaveTime = 1; // the seconds in which the wave covers that distance

    PendingEnemyKills m_kills;
};

} // namespace Zephrun
