#include "presentation/boss/BossMine.h"

#include "content/placeables/PlaceablePool.h"

DESCRIBE_ENUM(Zephrun::BossMine::MineType, Permanent, Interactable)

namespace Zephrun {

DESCRIBE(BossMine, Component, m_type)

BossMine* BossMine::Spawn(const BossMine& source, vxPrefabPool& pools, Object& parent) {
    static PlaceablePool pool("BossMine");
    BossMine* const mine = pool.Spawn<BossMine>(pools, parent);
    if (mine) mine->m_type = source.m_type;
    return mine;
}

} // namespace Zephrun
