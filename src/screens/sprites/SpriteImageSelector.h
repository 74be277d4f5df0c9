#pragma once

#include "core/Platform.h"

namespace Zephrun {

class PlayerStateWriter;
class SpriteInstance;

// Shows a companion sprite, an empty place or a lock.
class SpriteImageSelector : public Component {
    REFLECTED
public:
    enum class SpriteImage : int32_t { DisplayImage = 0, DisplayImageEvolved = 1, ButtonImage = 2 };

    void SetSprite(std::shared_ptr<SpriteInstance> instance, bool slotUnlocked);
    void Reset(bool slotUnlocked) { SetSprite(nullptr, slotUnlocked); }
    const std::shared_ptr<SpriteInstance>& GetSprite() const { return m_spriteInstance; }
    virtual void RefreshContent(bool slotUnlocked);

protected:
    void OnCreate() override { RefreshContent(true); }

private:
    SpriteImage m_spriteImage = SpriteImage::DisplayImage;
    Ref<Object> m_noneContent;
    Ref<Object> m_spriteContent; // has the image
    Ref<Object> m_lockedContent;
    std::shared_ptr<SpriteInstance> m_spriteInstance;
};

// Shows the sprite in one of the three slots of the profile.
class SpriteSlotImageSelector : public SpriteImageSelector {
    REFLECTED
public:
    static constexpr int32_t InitialUnlockSlot = 1; // every player has this slot; the others are bought

    int32_t Slot() const { return m_slot; }
    static bool IsThisSlotUnlocked(int32_t slot);
    bool IsUnlocked() const { return IsThisSlotUnlocked(m_slot); }
    void Refresh();
    // Offers the slot for sale.
    void BuySlot();

protected:
    void OnEnable() override { Refresh(); }
    void OnStart() override;
    void OnDestroy() override;

private:
    void Event_PlayerStateCreated(PlayerStateWriter& writer);

    int32_t m_slot = 0;
};

} // namespace Zephrun
