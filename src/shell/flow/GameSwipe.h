#pragma once

#include "core/Platform.h"
#include "shell/CharacterDefines.h"

namespace platform {
class Rectangle;
}

namespace Zephrun {

// The component of the overlay "game_swipe", which hides the screen while a run is prepared. The overlay's
// animation must call TriggerLoading when the screen is covered, or no run starts.
class GameSwipe : public Component {
    REFLECTED
public:
    void TriggerLoading();
    void TriggerStartRunning() {}

    // Where the curtain is: at 0 it covers the screen, at -1 it is below and at 1 above it.
    float CurtainHeight() const { return m_curtainHeight; }
    void SetCurtainHeight(float height);

    // The couriers of the next run, also those that an event lends.
    CharacterDefines::Type Slot0Character() const { return CharacterInSlot(0); }
    CharacterDefines::Type Slot1Character() const { return CharacterInSlot(1); }
    CharacterDefines::Type Slot2Character() const { return CharacterInSlot(2); }
    const std::string& ZoneID() const;

private:
    static CharacterDefines::Type CharacterInSlot(int32_t slot);

    Ref<platform::Rectangle> m_curtain;
    float m_curtainMargin = 0; // how far its clouds reach over the edges of the screen
    float m_curtainHeight = 0;
};

} // namespace Zephrun
