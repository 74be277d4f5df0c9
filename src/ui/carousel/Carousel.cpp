/*
 * Moves a ring of tiles by dragging, by the momentum left after a drag, and by gliding a selected
 * tile to x = 0. OnFrame lays the tiles out before it moves them, and an m_viewWidth of 0 means
 * that this has not happened yet. Both kinds of free motion share m_DragVelocity: StartCentering
 * aims it at the middle, while a drag leaves its last movement in it. m_CenteringSelectedTile
 * decides whether OnFrame stops at the middle or slows down gradually. The remaining methods match
 * tiles to characters and refresh their prices and locks.
 */
#include "ui/carousel/Carousel.h"

#include "platform/animation/ClipPlayer.h"
#include "platform/interface/Canvas.h"
#include "platform/interface/Rectangle.h"
#include "platform/text/Format.h"
#include "profile/PlayerStateWriter.h"
#include "profile/characters/CharacterUnLocks.h"
#include "runner/character/TeamSwapCharacterInformation.h"
#include "screens/team/CharacterSelectionButton.h"
#include "screens/team/CharacterSpecificContent.h"
#include "screens/team/CharacterUnlockCostsBinding.h"

namespace Zephrun {

DESCRIBE(Carousel, Component, OnBeginDrag, OnDrag, OnEndDrag, UpdatePurchaseStatus, UpdateLockedStatus,
         OnCharacterSlotChanged, CenterOnCharacter, CarouselElements, DecellerationRate, CenteringSpeed,
         ElementPadding, UseSelectionAnims)

namespace {

constexpr float dragUnits = 100; // the movement for a velocity of 1

// Returns false if the tile has no such clip.
bool PlayTileClip(const Object& tile, const std::string& clip) {
    auto* player = tile.Get<ClipPlayer>();
    if (!player || !player->FindClip(clip)) return false;
    player->Play(clip);
    return true;
}

} // namespace

// Without a canvas above it, the carousel is never laid out and its tiles do not move.
void Carousel::OnCreate() { m_canvas = Owner().GetInAncestors<Canvas>(Object::Include::Inactive); }

// --- The tiles ---

Object* Carousel::GetElement(int32_t index) const {
    return index >= 0 && index < NumElements() ? CarouselElements[index].Get() : nullptr;
}

float Carousel::TileX(int32_t index) const {
    const Object* tile = GetElement(index);
    // A missing tile counts as being in the middle, so centering on it ends in the next frame.
    return tile ? tile->LocalPosition().x : 0;
}

// A width of 0 differs from the real one and so forces a new layout. The selection is an index and
// could mean another tile once the list has changed, so it is dropped along with the motion.
void Carousel::Rearrange() {
    m_viewWidth = 0;
    m_currentlySelected = -1;
    m_CenteringSelectedTile = false;
    m_DragVelocity = 0;
}

// Returns false while there is nothing to lay out.
bool Carousel::LayOutTiles() {
    if (!m_canvas || !m_canvas->camera || !GetElement(0)) return false;
    const float view = m_canvas->Get<Rectangle>()->Size().x;
    if (view == m_viewWidth) return true;
    m_viewWidth = view;
    // After a change of the window's size, the same tile stays in the middle.
    int32_t middle = 0;
    for (int32_t i = 1; i < NumElements(); ++i) {
        // On a tie the lower index wins, so tiles that all share one position start with tile 0 in
        // the middle.
        if (std::abs(TileX(i)) < std::abs(TileX(middle))) middle = i;
    }

    // Where a tile wraps around, it must be off the screen.
    const auto count = static_cast<float>(NumElements());
    const auto* firstTile = GetElement(0)->Get<Rectangle>();
    const float tiles = ((firstTile ? firstTile->Size().x : 0) + ElementPadding) * count;
    // With a view of 1000 and four tiles of 200, the tiles need 800 but the ring becomes 1250.
    // They then stand 312.5 apart from x = -500 and wrap around at 625, beyond the edge at 500.
    // Eight such tiles need 1600, which is more than 1125, so they stand 200 apart from x = -800.
    m_elementsWidth = std::max(view + view / count, tiles);
    float x = tiles > view + view / count ? -tiles / 2 : -view / 2;
    for (const Ref<Object>& tile : CarouselElements) {
        const glm::vec3& position = tile->LocalPosition();
        tile->SetLocalPosition({x, position.y, position.z});
        x += m_elementsWidth / count;
    }
    MoveTiles(-TileX(middle));
    return true;
}

void Carousel::MoveTiles(float distance) {
    if (distance == 0) return;
    const float end = m_elementsWidth / 2;
    for (const Ref<Object>& tile : CarouselElements) {
        glm::vec3 position = tile->LocalPosition();
        position.x += distance;
        // In a ring of 1250, a tile at 600 that moves by 50 reaches 650 and reappears at -600. A
        // tile wraps at most once per call, so the distance must be shorter than the ring.
        if (distance > 0 && position.x >= end) position.x -= m_elementsWidth;
        if (distance < 0 && position.x <= -end) position.x += m_elementsWidth;
        tile->SetLocalPosition(position);
    }
}

// --- Motion ---

void Carousel::OnBeginDrag(const PointerEvent&) {
    IsDragging = true;
    // Otherwise a tile on its way to the middle would continue in the direction of the drag.
    m_CenteringSelectedTile = false;
}

void Carousel::OnDrag(const PointerEvent& event) {
    // With 2 pixels per unit, a movement of 200 pixels is 100 units and gives a velocity of 1. At
    // a canvas scale of 0.01 the tiles then move 1 / 0.01 = 100 units, so they keep up with the
    // finger.
    m_DragVelocity = event.Movement.x / Canvas::PixelsPerUnit() / dragUnits;
    m_hasMovedInFrame = true;
    // A width other than 0 also guarantees that a canvas was found, which the next line needs.
    if (m_viewWidth == 0) return;
    MoveTiles(m_DragVelocity / m_canvas->Owner().LocalScale().x);
}

void Carousel::OnEndDrag(const PointerEvent&) {
    IsDragging = false;
    // The drag has overwritten the velocity and moved the tile, so the glide is computed anew from
    // the current position.
    if (m_CenteringSelectedTile) StartCentering(m_currentlySelected); // another finger has selected it
}

void Carousel::OnFrame() {
    if (!LayOutTiles()) return;
    if (IsDragging) {
        // A finger that rests before it is lifted does not throw the tiles.
        if (!std::exchange(m_hasMovedInFrame, false)) m_DragVelocity = 0;
        // OnDrag has already moved the tiles, so moving them here would count the drag twice.
        return;
    }
    MoveTiles(m_DragVelocity / m_canvas->Owner().LocalScale().x);
    if (m_CenteringSelectedTile) {
        const float x = TileX(m_currentlySelected);
        // The tile has reached or passed the middle in its direction of travel. The last MoveTiles
        // call takes back any overshoot, so the tile rests exactly at 0.
        if ((m_DragVelocity <= 0 && x <= 0) || (m_DragVelocity >= 0 && x >= 0)) {
            m_CenteringSelectedTile = false;
            m_DragVelocity = 0;
            MoveTiles(-x);
        }
    } else {
        // The speed falls by a fixed amount per frame and stops at 0 instead of reversing: with a
        // rate of 0.3, it goes 1, 0.7, 0.4, 0.1, 0.
        const float slower = std::max(std::abs(m_DragVelocity) - DecellerationRate, 0.0f);
        m_DragVelocity = std::copysign(slower, m_DragVelocity);
    }
}

void Carousel::StartCentering(int32_t index) {
    m_currentlySelected = index;
    m_CenteringSelectedTile = true;
    const float scale = m_canvas ? m_canvas->Owner().LocalScale().x : 1;
    // A tile at 300 with a scale of 0.01 and a CenteringSpeed of 10 gets a velocity of -0.3.
    // OnFrame turns that into -30 units per frame, so the tile arrives after ten frames.
    m_DragVelocity = -TileX(index) * scale / CenteringSpeed;
}

// --- Selection ---

void Carousel::Deselect() {
    const Object* selected = GetElement(m_currentlySelected);
    if (selected && UseSelectionAnims) PlayTileClip(*selected, "deselect");
}

void Carousel::SetCarouselElementSelected(Object& element) {
    // The old tile must be deselected first, because StartCentering overwrites the index by which
    // Deselect finds it.
    Deselect();
    if (!UseSelectionAnims) return;
    for (int32_t i = 0; i < NumElements(); ++i) {
        const Object* tile = GetElement(i);
        // Playing the clip is part of the condition: a tile without a "select" clip is not
        // centered, and the search goes on.
        if (tile && element.IsInSubtreeOf(*tile) && PlayTileClip(*tile, "select")) return StartCentering(i);
    }
}

void Carousel::OnCharacterSlotChanged(CharacterDefines::Type character) {
    bool hasTile = false;
    ForEachCharacter([&](Object& tile, const CharacterSelectionButton& button) {
        if (button.GetCharacter() != character) return;
        hasTile = true;
        SetCarouselElementSelected(tile);
    });
    if (hasTile) return;
    Deselect();
    m_currentlySelected = -1;
    m_CenteringSelectedTile = false;
}

// Takes the first matching tile. If there is none, the current selection and motion stay as they
// are, unlike in OnCharacterSlotChanged.
void Carousel::CenterOnCharacter(CharacterDefines::Type character) {
    for (int32_t i = 0; i < NumElements(); ++i) {
        const Object* tile = GetElement(i);
        const auto* button = tile ? tile->GetInSubtree<CharacterSelectionButton>() : nullptr;
        if (button && button->GetCharacter() == character) return StartCentering(i);
    }
}

// --- What the tiles show ---

template <class Action>
void Carousel::ForEachCharacter(Action action) const {
    for (const Ref<Object>& tile : CarouselElements) {
        const auto* button = tile ? tile->GetInSubtree<CharacterSelectionButton>() : nullptr;
        if (button) action(*tile, *button);
    }
}

void Carousel::UpdatePurchaseStatus() {
    const PlayerState* profile = PlayerState::Instance();
    if (!profile) return;
    ForEachCharacter([&](const Object& tile, const CharacterSelectionButton& button) {
        const CharacterDefines::Type character = button.GetCharacter();
        const TeamSwapCharacterInformation* information = CharacterDefines::GetCharacterInfo(character);
        if (!information) return;
        const int32_t cost = CharacterUnLocks::GetCharacterCost(character);
        const bool isLevelReached = profile->GetXPLevel() >= information->m_unlocksAtLevel;
        // A free character is unlocked here before isUnlocked is read below, so its tile shows the
        // new state in the same call.
        if (cost == 0 && isLevelReached && !CharacterUnLocks::GetIsUnlocked(character)) {
            PlayerStateWriter writer("CharacterUnlocks");
            CharacterUnLocks::UnLock(character, writer);
        }
        const bool isUnlocked = CharacterUnLocks::GetIsUnlocked(character);
        auto* display = tile.GetInSubtree<CharacterUnlockCostsBinding>();
        if (!display) return;
        display->SetPurchaseCostText(platform::ToText(cost, ","));
        display->SetLevelUnlockedAtText(platform::ToText(information->m_unlocksAtLevel));
        // The two displays are independent. If a character needs level 5, a player at level 3 sees
        // both the lock and the purchase group, and at level 5 only the purchase group until the
        // character is unlocked.
        display->SetIsLocked(!isUnlocked && !isLevelReached);
        display->SetPurchaseGroupEnable(!isUnlocked);
    });
}

// This only reads the state, so characters that UpdatePurchaseStatus unlocks show here only if
// that ran first.
void Carousel::UpdateLockedStatus() {
    ForEachCharacter([](const Object& tile, const CharacterSelectionButton& button) {
        if (auto* content = tile.GetInSubtree<CharacterSpecificContent>())
            content->Lock(!CharacterUnLocks::GetIsUnlocked(button.GetCharacter()));
    });
}

} // namespace Zephrun
