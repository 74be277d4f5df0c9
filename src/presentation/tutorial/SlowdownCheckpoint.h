#pragma once

#include "core/objects/Visitable.h"
#include "core/pooling/vxPrefabPool.h"
#include "presentation/tutorial/FTUEActionTelemetryEvent.h"
#include "ui/pages/PageIdentifiersFwd.h"

namespace Zephrun {

class Character;

// A lesson of the gameplay tutorial. When the runner touches it, it slows the game down to a standstill and
// waits for the move that it teaches. `data/templates/track/lesson.xml` describes how to use it.
class SlowdownCheckpoint : public Component, public Visitable {
    REFLECTED
public:
    // After the gestures have been read, and before the runner reacts to them: the runner ignores a swipe
    // while time stands still.
    static constexpr int FrameOrder = -1;

    static SlowdownCheckpoint* Spawn(const SlowdownCheckpoint& source, vxPrefabPool& pools, Object& parent);
    void OnPlayerEnter();
    void Accept(Visitor& visitor) override { visitor.Visit(*this); }

protected:
    void OnFrame() override;
    void OnDisable() override;

private:
    void CopySettings(const SlowdownCheckpoint& source);
    bool IsIgnoredBy(const Character& character) const;
    bool WasActionPerformed() const;

    void SlowDown();
    void AllowOnlyTheMove() const;
    void ShowPrompts() const;
    bool IsMoveMade() const;
    void Complete();
    void PerformJump();
    void PerformRoll();
    void GiveUp();
    void Finish();
    static void ClosePrompts();
    void Event_EndRunning(PlayerStateWriter& writer, const std::string& reason);

    FTUEManager::InputLocks m_locksBackup;  // when the runner entered
    bool m_tutorialEndCheckpoint = false;   // completes the tutorial, and never slows the game down
    float m_DialogueBeforeSlowDownTime = 0; // real seconds at full speed first
    float m_slowDownTime = 2;               // real seconds until the standstill
    // The move that completes the lesson.
    bool m_endOnDash = true;
    bool m_endOnSwipeLeft = false;
    bool m_endOnSwipeRight = false;
    bool m_endOnSwipeUp = false;
    bool m_endOnSwipeDown = false;
    // A runner in these lanes does not need the lesson.
    bool m_ignoreLane1 = false;
    bool m_ignoreLane2 = false;
    bool m_ignoreLane3 = false;
    bool m_SetToMiddleLane = false;
    bool m_CancelDashOnEnter = false;
    bool m_ignoreIfActionPerformedThisRun = false;
    bool m_rewindTextCyclers = false; // shows the previous tutorial message again

    bool m_active = false;
    bool m_wasEntered = false; // since it was spawned
    float m_timer = 0;         // real seconds since the runner entered
    // A jump or a roll is performed one frame after the swipe, when time runs again.
    bool m_ForceJumpNextFrame = false;
    bool m_ForceRollNextFrame = false;
    Ref<FTUEActionTelemetryEvent> m_ftueEvent;
};

} // namespace Zephrun
