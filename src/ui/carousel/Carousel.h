#pragma once

#include "core/Platform.h"
#include "platform/interface/PointerEvent.h"
#include "shell/CharacterDefines.h"

namespace platform {
class Canvas;
}

namespace Zephrun {

// A ring of tiles that the player drags sideways. The tiles are children, anchored at the center, and the
// carousel itself is centered on the screen. A selected tile glides to the middle and plays its own clips
// "select" and "deselect". The character operations apply to the tiles that have a CharacterSelectionButton.
class Carousel : public Component {
    REFLECTED
public:
    virtual void OnBeginDrag(const PointerEvent& event);
    virtual void OnDrag(const PointerEvent& event);
    virtual void OnEndDrag(const PointerEvent& event);

    // Shows each character's price and unlock level. It also unlocks the characters that are free and whose
    // level is reached.
    virtual void UpdatePurchaseStatus();
    void UpdateLockedStatus();

    // Selects the tile that is or contains the element.
    void SetCarouselElementSelected(Object& element);
    // For a character without a tile, no tile stays selected.
    void OnCharacterSlotChanged(CharacterDefines::Type character);
    // Selects the character's tile without playing clips.
    void CenterOnCharacter(CharacterDefines::Type character);

    int32_t NumElements() const { return static_cast<int32_t>(CarouselElements.size()); }
    // Returns null if there is no such element.
    Object* GetElement(int32_t index) const;

    std::vector<Ref<Object>> CarouselElements;

protected:
    void OnCreate() override;
    void OnFrame() override;

    // Lays the tiles out again in the next frame. Call it after changing CarouselElements.
    void Rearrange();

private:
    // Calls action(tile, button) for each tile that has a CharacterSelectionButton.
    template <class Action>
    void ForEachCharacter(Action action) const;
    bool LayOutTiles();
    void MoveTiles(float distance);
    float TileX(int32_t index) const;
    void StartCentering(int32_t index);
    void Deselect();

    // Velocities are in world units per frame; one world unit is 1/10 of the screen's height.
    float DecellerationRate = 0.3f;
    float CenteringSpeed = 10; // the number of frames that a tile takes to the middle
    float ElementPadding = 0;  // in units
    bool UseSelectionAnims = true;

    bool IsDragging = false;
    bool m_CenteringSelectedTile = false;
    float m_DragVelocity = 0;
    bool m_hasMovedInFrame = false; // whether a drag event came since the last frame
    int32_t m_currentlySelected = -1;

    Ref<Canvas> m_canvas;
    float m_viewWidth = 0;     // the screen's width when the tiles were laid out; 0 if they were not
    float m_elementsWidth = 0; // of the whole ring
};

} // namespace Zephrun
