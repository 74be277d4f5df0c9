#pragma once

#include "content/sprites/SpriteDefinition.h"
#include "debug/menu/DebugButton.h"

namespace platform {
class Button;
class Picture;
class Text;
} // namespace platform

namespace Zephrun {

class DurableSpriteInstance;

// Gives the player one of every companion sprite, and the three slots for them.
class DebugUnlockSpritesHandler : public DebugButton {
    REFLECTED
public:
    void Click() override;
};

// Steps through the catalogue of companion sprites, and gives, changes or removes the player's first sprite
// of the selected kind.
class SpriteDebugHandler : public Component {
    REFLECTED
public:
    void OnSelectSpriteClicked();
    void OnPurchaseSpriteClicked();
    void OnRemoveSpriteClicked();
    void OnUpgradeSpriteClicked();
    void OnEquipSpriteClicked();
    void OnUnequipSpriteClicked();
    void OnResetSpriteClicked();
    void OnSpriteClearInventoryButtonClicked();
    void OnDecreaseDropTimeClicked();

    bool HasSprite() const { return m_picture != nullptr; }
    std::shared_ptr<Picture> SpritePicture() const { return m_picture; }
    int32_t NumSprites() const; // all that the player owns
    int32_t MinutesUntilDrop() const;

protected:
    void OnCreate() override;
    void OnFrame() override;

private:
    // What the page shows about the selected sprite. The upgrade is paid in a later frame, and other buttons
    // change the inventory too, so the page is refreshed whenever this changes.
    struct View {
        int32_t Selected = -1;
        int32_t OwnedIndex = -1; // in the inventory
        int32_t Level = -1;      // of a durable sprite
        int32_t Slot = -1;
        bool operator==(const View&) const = default;
    };

    SpriteDefinition Selected() const;
    int32_t OwnedIndex() const;
    DurableSpriteInstance* OwnedDurable() const;
    View CurrentView() const;
    void SpriteChanged();
    void WriteSlot(int32_t slot, int32_t inventoryIndex, const char* transaction) const;

    Ref<Button> m_selectSpriteButton;
    Ref<Button> m_purchaseSpriteButton;
    Ref<Button> m_removeSpriteButton;
    Ref<Button> m_upgradeSpriteButton;
    Ref<Button> m_equipSpriteButton;
    Ref<Button> m_unequipSpriteButton;
    Ref<Button> m_resetSpriteButton;
    Ref<Button> m_clearInventoryButton;
    Ref<Button> m_decreaseDropTimeButton;
    Ref<Text> m_spriteTypeText;
    Ref<Text> m_currentSpriteText;
    Ref<Text> m_spriteLevelText;
    std::vector<SpriteDefinition> m_sprites;
    int32_t m_spriteIndex = 0;
    View m_shownView;
    std::shared_ptr<Picture> m_picture;
};

} // namespace Zephrun
