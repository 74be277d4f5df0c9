#include "screens/sprites/SpriteSelectPage.h"

#include "content/sprites/DurableSpriteInstance.h"
#include "platform/interface/Layout.h"
#include "platform/interface/ScrollView.h"
#include "profile/PlayerState.h"
#include "profile/SpriteInventory.h"
#include "screens/sprites/SpriteImageSelector.h"
#include "store/catalogue/VendorProduct.h"

#include <numeric>

namespace Zephrun {

// --- Looking up cells and sprites ---

int32_t SpriteSelectPage::GridItemCount() const {
    return m_grid ? static_cast<int32_t>(m_grid->Children().size()) : 0;
}

SpriteGridItem* SpriteSelectPage::GridItem(int32_t gridIndex) const {
    if (gridIndex < 0 || gridIndex >= GridItemCount()) return nullptr;
    return m_grid->Children()[gridIndex]->Children().front()->Get<SpriteGridItem>();
}

int32_t SpriteSelectPage::InventoryIndexAt(int32_t gridIndex) const {
    const bool hasEntry = gridIndex >= 0 && gridIndex < std::ssize(m_inventoryIndices);
    return hasEntry ? m_inventoryIndices[gridIndex] : NoIndex;
}

int32_t SpriteSelectPage::GridIndexOf(int32_t inventoryIndex) const {
    const auto found = std::ranges::find(m_inventoryIndices, inventoryIndex);
    const bool isInGrid = inventoryIndex != NoIndex && found != m_inventoryIndices.end();
    return isInGrid ? static_cast<int32_t>(found - m_inventoryIndices.begin()) : NoIndex;
}

SpriteInstance* SpriteSelectPage::SpriteAt(int32_t gridIndex) const {
    return SpriteInventory::GetSprite(InventoryIndexAt(gridIndex));
}

DurableSpriteInstance* SpriteSelectPage::DurableSpriteAt(int32_t gridIndex) const {
    return SpriteInventory::GetSpriteAsDurable(InventoryIndexAt(gridIndex));
}

std::shared_ptr<SpriteInstance> SpriteSelectPage::SharedSpriteAt(int32_t gridIndex) const {
    SpriteInstance* sprite = SpriteAt(gridIndex);
    return sprite ? sprite->shared_from_this() : nullptr;
}

std::shared_ptr<DurableSpriteInstance> SpriteSelectPage::SelectedDurableSprite() const {
    return std::dynamic_pointer_cast<DurableSpriteInstance>(SharedSpriteAt(m_selectedGridIndex));
}

int32_t SpriteSelectPage::UsableSpriteCount() const {
    return std::min(static_cast<int32_t>(m_inventoryIndices.size()), SpriteInventory::NumUnlockedSlots());
}

bool SpriteSelectPage::HasSprites() const { return SpriteInventory::GetNumSprites() > 0; }

bool SpriteSelectPage::IsGridItemInRoster(int32_t gridIndex) const {
    const SpriteGridItem* cell = GridItem(gridIndex);
    return cell && cell->IsInRoster();
}

void SpriteSelectPage::GridItemTriggerEvent(int32_t gridIndex, CellEvent event) const {
    if (const SpriteGridItem* cell = GridItem(gridIndex))
        cell->Get<SpriteGridItemEvents>()->TriggerEvent(event);
}

void SpriteSelectPage::GridItemSetLocked(int32_t gridIndex, bool isLocked, CellEvent event) const {
    SpriteGridItem* cell = GridItem(gridIndex);
    if (!cell) return;
    cell->SetLocked(isLocked);
    GridItemTriggerEvent(gridIndex, event);
}

void SpriteSelectPage::GridItemSetEquip(int32_t gridIndex, bool isEquipped) const {
    SpriteGridItem* cell = GridItem(gridIndex);
    if (!cell || cell->IsInRoster() == isEquipped) return;
    cell->SetIsInRoster(isEquipped);
    GridItemTriggerEvent(gridIndex, isEquipped ? CellEvent::OnEquipped : CellEvent::OnRemoved);
}

// --- Building the grid ---

void SpriteSelectPage::ClearGrid() {
    while (GridItemCount() > 0) Object::DestroyNow(m_grid->Children().back().get());
    m_inventoryIndices.clear();
}

void SpriteSelectPage::RebuildNow() {
    BuildInventory();
    SelectSprite(m_selectedGridIndex, m_selectedSlot);
}

// The catalogue's order comes first. Durable sprites with the same weighting are sorted by level, highest
// first.
bool SpriteSelectPage::SpriteItemComparer(const SpriteInstance& a, const SpriteInstance& b) {
    const auto key = [](const SpriteInstance& sprite) {
        const bool isDurable = sprite.Type() == SpriteDefines::SpriteType::Durable;
        return std::pair(sprite.Parent().SortWeighting(), isDurable ? sprite.GetAbstractLevel() : -1);
    };
    return key(a) > key(b);
}

void SpriteSelectPage::BuildInventory() {
    m_buildInventory = false;
    const int32_t places = SpriteInventory::NumUnlockedSlots();
    // The stored grid indices must name the same sprites in the new order.
    MapGridIndices([this](int32_t index) { return InventoryIndexAt(index); });
    ClearGrid();

    m_inventoryIndices.resize(SpriteInventory::GetNumSprites());
    std::iota(m_inventoryIndices.begin(), m_inventoryIndices.end(), 0);
    // Sprites beyond the unlocked places stay behind the others, in the order of the inventory.
    std::stable_sort(m_inventoryIndices.begin(), m_inventoryIndices.begin() + UsableSpriteCount(),
                     [](int32_t a, int32_t b) {
                         return SpriteItemComparer(*SpriteInventory::GetSprite(a),
                                                   *SpriteInventory::GetSprite(b));
                     });
    MapGridIndices([this](int32_t index) { return GridIndexOf(index); });

    const bool canBuyRow = CanBuyRow();
    const int32_t filled = std::max(places, static_cast<int32_t>(m_inventoryIndices.size()));
    const int32_t cells = canBuyRow ? (filled / m_gridRowSize + 1) * m_gridRowSize : filled;
    m_grid->ReserveChildren(cells);
    for (int32_t index = 0; index < cells; ++index) CreateGridItem(index);
    for (const int32_t equipped : m_spriteSlots) GridItemSetEquip(equipped, true);
    if (canBuyRow) PlaceAddRowButton();
    m_newPlaces = 0;
}

void SpriteSelectPage::CreateGridItem(int32_t gridIndex) {
    Object& root = m_gridItemTemplate->Copy(m_grid.Get());
    SpriteGridItem& cell = *GridItem(gridIndex);
    if (const std::shared_ptr<SpriteInstance> sprite = SharedSpriteAt(gridIndex)) {
        const bool isDurable = sprite->Type() == SpriteDefines::SpriteType::Durable;
        cell.SetItemType(isDurable ? CellType::Durable : CellType::Consumable);
        cell.SetItemLevel(isDurable ? sprite->GetAbstractLevel() + 1 : 0);
        cell.Get<SpriteImageSelector>()->SetSprite(sprite, true);
        GridItemTriggerEvent(gridIndex, isDurable ? CellEvent::OnIsDurable : CellEvent::OnIsConsumable);
    } else {
        cell.SetItemType(CellType::Empty);
        GridItemTriggerEvent(gridIndex, CellEvent::OnEmpty);
    }
    const int32_t places = SpriteInventory::NumUnlockedSlots();
    if (gridIndex >= places)
        GridItemSetLocked(gridIndex, true, CellEvent::OnDisabledSlotsFull);
    else if (gridIndex >= places - m_newPlaces)
        GridItemTriggerEvent(gridIndex, CellEvent::OnNewlyCreatedSlot);
    root.SetActive(true);
}

// The button hangs below the last cell. Further up, the next row of locked sprites would cover it.
void SpriteSelectPage::PlaceAddRowButton() {
    SpriteGridItem* cell = GridItem(GridItemCount() - 1);
    if (!cell || !m_addRowButton) return;
    Object& button = m_addRowButton->Copy(&cell->Owner());
    button.SetActive(true);
    cell->AddRowButtonChild = &button;
}

// --- Changes to the grid ---

// The grid indices keep naming the same sprites until the grid is rebuilt.
void SpriteSelectPage::OnSpriteRemoved(int32_t gridIndex) {
    const int32_t removed = InventoryIndexAt(gridIndex);
    if (removed == NoIndex) return;
    m_inventoryIndices.erase(m_inventoryIndices.begin() + gridIndex);
    m_inventoryIndices.push_back(NoIndex);
    for (int32_t& index : m_inventoryIndices) {
        if (index > removed) --index;
    }
    for (const int32_t equipped : m_spriteSlots) GridItemSetEquip(equipped, false);
    MapGridIndices([gridIndex](int32_t index) {
        if (index == gridIndex) return NoIndex;
        return index > gridIndex ? index - 1 : index;
    });
    for (const int32_t equipped : m_spriteSlots) GridItemSetEquip(equipped, true);
}

void SpriteSelectPage::AutoSelect() {
    const std::shared_ptr<SpriteInstance> sprite = std::exchange(m_autoSelectSprite, nullptr);
    const int32_t gridIndex = GridIndexOf(SpriteInventory::FindSprite(sprite.get()));
    const SpriteGridItem* cell = GridItem(gridIndex);
    if (!cell || cell->Locked()) return;
    const int32_t lastRow = GridItemCount() / m_gridRowSize - 1;
    const auto row = static_cast<float>(gridIndex / m_gridRowSize);
    if (m_scrollView) {
        // The grid may have been built or filtered in this frame.
        if (auto* layout = m_grid->Get<Layout>()) layout->LayOutNow();
        const float position = lastRow > 0 ? std::max(1 - row / static_cast<float>(lastRow), 0.0f) : 1;
        m_scrollView->SetPosition({0, position});
    }
    SelectSprite(gridIndex, m_selectedSlot);
}

} // namespace Zephrun
