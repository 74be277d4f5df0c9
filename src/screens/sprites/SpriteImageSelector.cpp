/*
 * Switches between a sprite, an empty place and a lock, and ties that display to a slot of the
 * profile. SetSprite stores the sprite and RefreshContent turns on the matching content. The slot
 * version gets the sprite from the inventory and the lock from the player state each time it is
 * enabled, and writes the starting lock state of its slot into a new profile.
 */
#include "screens/sprites/SpriteImageSelector.h"

#include "core/events/PQEventDispatch.h"
#include "core/log/PQOutput.h"
#include "platform/interface/Image.h"
#include "platform/objects/Object.h"
#include "profile/PlayerStateWriter.h"
#include "profile/SpriteInventory.h"
#include "ui/dialogs/SpriteSlot.h"
#include "ui/pages/PageIdentifiers.h"
#include "ui/stacks/DialogSystem.h"

DESCRIBE_ENUM(Zephrun::SpriteImageSelector::SpriteImage, DisplayImage, DisplayImageEvolved, ButtonImage)

namespace Zephrun {

DESCRIBE(SpriteImageSelector, Component, m_spriteImage, m_noneContent, m_spriteContent, m_lockedContent)
DESCRIBE(SpriteSlotImageSelector, SpriteImageSelector, Slot, IsUnlocked, Refresh, BuySlot,
         Event_PlayerStateCreated, m_slot)

void SpriteImageSelector::SetSprite(std::shared_ptr<SpriteInstance> instance, bool slotUnlocked) {
    m_spriteInstance = std::move(instance);
    RefreshContent(slotUnlocked);
}

void SpriteImageSelector::RefreshContent(bool slotUnlocked) {
    // The lock wins: a locked slot that still holds a sprite shows only the lock. The three
    // conditions exclude each other, so at most one content is active.
    const bool hasSprite = slotUnlocked && m_spriteInstance;
    if (m_lockedContent) m_lockedContent->SetActive(!slotUnlocked);
    if (m_noneContent) m_noneContent->SetActive(slotUnlocked && !hasSprite);
    if (!m_spriteContent) return;
    m_spriteContent->SetActive(hasSprite);
    auto* image = m_spriteContent->Get<Image>();
    // Without a sprite the image keeps its old picture, which the inactive content hides.
    if (!hasSprite || !image) return;
    image->sprite = m_spriteImage == SpriteImage::DisplayImage  ? m_spriteInstance->DisplayImage()
                    : m_spriteImage == SpriteImage::ButtonImage ? m_spriteInstance->ButtonImage()
                                                                : m_spriteInstance->DisplayImageEvolved();
}

bool SpriteSlotImageSelector::IsThisSlotUnlocked(int32_t slot) {
    const PlayerState* profile = PlayerState::Instance();
    // The first slot counts as unlocked even before a profile exists.
    return slot == InitialUnlockSlot || (profile && profile->GetSpriteSlotUnlocked(slot));
}

void SpriteSlotImageSelector::OnStart() {
    SpriteImageSelector::OnStart();
    PQEventDispatch::RegisterInterest(EventNames::PlayerStateCreated, this);
}

void SpriteSlotImageSelector::OnDestroy() {
    // Ends the registration made in OnStart, so that no event is sent to a destroyed component.
    PQEventDispatch::UnregisterAllInterests(this);
    SpriteImageSelector::OnDestroy();
}

void SpriteSlotImageSelector::Event_PlayerStateCreated(PlayerStateWriter& writer) {
    // Writes the locked state as well as the unlocked one, but just for this selector's own slot.
    // Slot 1 starts open, and slot 2 starts locked.
    writer.PlayerState.SetSpriteSlotUnlocked(m_slot, m_slot == InitialUnlockSlot);
}

void SpriteSlotImageSelector::Refresh() {
    const bool hasProfile = PlayerState::Instance();
    // Both are needed, the inventory for the sprite and the profile for the lock. If one is
    // missing, the display stays as it was.
    if (!hasProfile || SpriteInventory::IsNull()) {
        const auto describe = [](bool exists) { return exists ? "present" : "null"; };
        return PQOutput::LogError(
            Format("PlayerState : {0} or SpriteInventory : {1} is null. Cannot SetFromSpriteSlot",
                   describe(hasProfile), describe(SpriteInventory::NotNull())));
    }
    SpriteInstance* sprite = SpriteInventory::GetSpriteInSlot(m_slot);
    // Shares ownership with the inventory, so the sprite lives on while it is shown here. This
    // requires that a shared_ptr already owns it.
    SetSprite(sprite ? sprite->shared_from_this() : nullptr, IsThisSlotUnlocked(m_slot));
}

void SpriteSlotImageSelector::BuySlot() {
    // The page may open later, so the callback carries the slot number and a reference to the
    // object instead of this component.
    DialogSystem::Instance()->EnqueuePage(DialogPageIdentifier::sprite_slot, {},
                                          [slot = m_slot, image = Ref<Object>(&Owner())](GuiPage& page) {
                                              // Relies on the page with this identifier being a
                                              // SpriteSlot; the cast does not check it.
                                              static_cast<SpriteSlot&>(page).PrepareDialog(slot, image.Get());
                                          });
}

} // namespace Zephrun
